declare module 'svg-to-pdfkit' {
  const drawSvg: (
    document: PDFKit.PDFDocument,
    svg: string,
    x: number,
    y: number,
    options: { width: number; height: number; assumePt: boolean; fontCallback: () => string },
  ) => void
  export default drawSvg
}

declare module 'mathjax' {
  export function init(options: object): Promise<{
    tex2svg(tex: string, options: { display: boolean }): object
    startup: { adaptor: { innerHTML(node: object): string }; output: { options: { mtextFont: string } } }
  }>
}

declare module 'fontverter' {
  export function convert(font: Buffer, format: 'sfnt'): Promise<Buffer>
}
