/**
 * Gives TypeScript the shapes of two packages, with just the options and the one font format that
 * callers may pass.
 */
declare module 'svg-to-pdfkit' {
  const drawSvg: (
    document: PDFKit.PDFDocument,
    svg: string,
    x: number,
    y: number,
    options: {
      width: number
      height: number
      assumePt: boolean
      fontCallback: (name: string) => string
      imageCallback: () => string
    },
  ) => void
  export default drawSvg
}

declare module 'fontverter' {
  export function convert(font: Buffer, format: 'sfnt'): Promise<Buffer>
}
