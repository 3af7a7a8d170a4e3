type Look = () => Promise<void>;

const looks = new Map<string, Look>();

/**
 * For a feature that has the user pay an address through Send: `lookAgain` fails with a `NoLongerDueError` once somebody
 * else has paid, or the offer has run out. Gives the way to end this.
 */
export function awaitPayment(recipient: string, lookAgain: Look): () => void {
  const key = recipient.toLowerCase();
  looks.set(key, lookAgain);
  return () => {
    if (looks.get(key) === lookAgain) looks.delete(key);
  };
}

export const findLook = (recipient: string): Look | undefined => looks.get(recipient.toLowerCase());
