export type CryptoPriceUpdate = { symbol: string; price: number; timestamp: number };

/**
 * The mean price of a coin over the time before an update, weighted by how long each price was valid. Stores in
 * `observations` what the next update needs.
 */
export function averageOver(
  { windowMs, observations }: { windowMs: number; observations: CryptoPriceUpdate[] },
  update: CryptoPriceUpdate,
): CryptoPriceUpdate {
  if (windowMs === 0) return update;
  observations.push(update);
  const own = observations.filter(({ symbol }) => symbol === update.symbol);
  const from = update.timestamp - windowMs;
  // The last price from before the window was still valid when the window began.
  const first = Math.max(
    0,
    own.findLastIndex(({ timestamp }) => timestamp <= from),
  );
  for (const old of own.slice(0, first)) observations.splice(observations.indexOf(old), 1);
  const inWindow = own.slice(first);
  const start = Math.max(from, inWindow[0]!.timestamp);
  const lengthMs = update.timestamp - start;
  if (lengthMs <= 0) return update;
  const sum = inWindow.reduce((total, { price, timestamp }, index) => {
    const until = inWindow[index + 1]?.timestamp ?? update.timestamp;
    return total + price * (until - Math.max(timestamp, start));
  }, 0);
  return { ...update, price: sum / lengthMs };
}
