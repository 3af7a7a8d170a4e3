/**
 * Tells from the issuer's balance what became of a payout of everything that it owed. Undefined while that is open:
 * until `isOver`, the request can still reach the issuer.
 */
export function judgePayout({ amount, balance, isOver }: { amount: string; balance: string; isOver: boolean }) {
  if (Number(balance) === 0) return 'withdrawn';
  if (!isOver) return undefined;
  // Any other balance can also come from new cashback, or from cashback that was taken back.
  return Number(balance) === Number(amount) ? 'not_withdrawn' : 'unclear';
}
