import './runs.css'

export { splitLine, splitRuns, type TextRun } from './keptRuns'
