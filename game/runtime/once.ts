/** Hears the first answer alone: some apps give theirs again. */
export function once<Answer extends unknown[]>(
  act: (...answer: Answer) => void,
): (...answer: Answer) => void {
  let isAnswered = false;
  return (...answer) => {
    if (isAnswered) return;
    isAnswered = true;
    act(...answer);
  };
}
