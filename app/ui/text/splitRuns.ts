import './runs.css'

export { splitLine, splitRuns, splitWhole, type TextRun } from './keptRuns'
