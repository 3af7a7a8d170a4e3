let openQuestions = 0;

/**
 * Whether the phone itself is asking its owner something: for a permission, or for a passkey. Its question covers the app,
 * which then counts as in the background, and yet nobody has left.
 */
export const isPhoneAsking = (): boolean => openQuestions > 0;

/** Around every call that may bring up a question of the phone's. */
export async function whilePhoneAsks<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  openQuestions += 1;
  try {
    return await ask();
  } finally {
    openQuestions -= 1;
  }
}
