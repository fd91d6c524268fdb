/** In units of the font's size: Chinese letters are square, others half as wide. */
export const lengthOf = (text: string) =>
  [...text].reduce((sum, letter) => sum + (letter > '\u2e80' ? 1 : 0.56), 0)
