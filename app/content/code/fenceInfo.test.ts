import { expect, test } from 'vitest'
import { fileNameForFence, parseFenceInfo } from './fenceInfo'

test.each([
  ['python', 'python', 'code.py'],
  ['', '', 'code.txt'],
  ['python:main', 'python', 'main.py'],
  ['go:cmd/main.go', 'go', 'main.go'],
  ['app.py', 'py', 'app.py'],
  ['vb.net', 'vb.net', 'code.vb'],
  ["python title='My Script.py'", 'python', 'My_Script.py'],
  ['python {filename=main}', 'python', 'main.py'],
  ['dockerfile', 'dockerfile', 'Dockerfile'],
  ['dockerfile:prod', 'dockerfile', 'prod'],
  ['cmake:build', 'cmake', 'build.txt'],
  ['sh install.sh', 'sh', 'install.sh'],
  ['unknownlang', 'unknownlang', 'code.unknownlang'],
  ['my-lang', 'my-lang', 'code.txt'],
  ['Python', 'python', 'code.py'],
  ['python:../lib/tool', 'python', 'tool.py'],
  ['tsx label=x.tsx', 'tsx', 'code.tsx'],
  ['constructor', 'constructor', 'code.constructor'],
])('%j is %s and saved as %s', (info, language, filename) => {
  expect(parseFenceInfo(info).language).toBe(language)
  expect(fileNameForFence(info)).toBe(filename)
})
