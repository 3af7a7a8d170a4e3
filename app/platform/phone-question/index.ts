let openQuestions = 0;
let isPageAsking = false;

/**
 * Whether the phone shows a system prompt, such as for a permission or a passkey. The app then counts as in the
 * background, although the user has not left it.
 */
export const isPhoneAsking = (): boolean => openQuestions > 0 || isPageAsking;

/** Wrap every call that may open a system prompt in this function. */
export async function whilePhoneAsks<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  openQuestions += 1;
  try {
    return await ask();
  } finally {
    openQuestions -= 1;
  }
}

/** Reports a prompt that the phone opens for a web page, for example to choose a file, and its end. */
export function notePageQuestion(isOpen: boolean): void {
  isPageAsking = isOpen;
}
