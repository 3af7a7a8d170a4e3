type Look = (transactionId: string) => Promise<void>;

const looks = new Map<string, Look>();

/**
 * For a feature that asks the user to pay an address through Send. `lookAgain` gets the id of the payment's transaction.
 * It must reject with a `NoLongerDueError` once another payment was made or the offer has expired. Returns a function
 * that removes the check.
 */
export function awaitPayment(recipient: string, lookAgain: Look): () => void {
  const key = recipient.toLowerCase();
  looks.set(key, lookAgain);
  return () => {
    if (looks.get(key) === lookAgain) looks.delete(key);
  };
}

export const findLook = (recipient: string): Look | undefined => looks.get(recipient.toLowerCase());
