/** Removes the first `length` characters from the pieces and returns them. */
export function takeText<Piece extends { text: string }>(pieces: Piece[], length: number): Piece[] {
  const taken: Piece[] = []
  for (let missing = length; missing > 0; ) {
    const piece = pieces.shift()!
    taken.push({ ...piece, text: piece.text.slice(0, missing) })
    if (piece.text.length > missing) pieces.unshift({ ...piece, text: piece.text.slice(missing) })
    missing -= piece.text.length
  }
  return taken
}
