/**
 * The waves of a simulated price curve, each with its length in hours and its height. A market has the same curve in
 * every run.
 */
const WAVES = [
  { hours: 0.07, height: 0.0004 },
  { hours: 0.61, height: 0.0015 },
  { hours: 5.3, height: 0.006 },
  { hours: 31, height: 0.018 },
  { hours: 217, height: 0.05 },
  { hours: 1453, height: 0.12 },
  { hours: 9600, height: 0.3 },
];

const HOUR_MS = 3_600_000;
const SAMPLES = 12;
const MAX_TICKS = 5_000;

export type Candle = { open: number; high: number; low: number; close: number; volume: number; trades: number };

/** The price of a market at any time: simulated before the start of the back ends, recorded from then on. */
export class PriceHistory {
  readonly #phases: number[];
  readonly #ticks: { time: number; price: number }[];
  /** Scales the simulated curve so that it continues from the newest price. */
  #level: number;

  constructor(private readonly options: { name: string; price: number; volatility: number; startsAt: number }) {
    let seed = [...options.name].reduce((mixed, letter) => (mixed * 31 + letter.charCodeAt(0)) % 233_280, 7);
    this.#phases = WAVES.map(() => {
      seed = (seed * 9301 + 49_297) % 233_280;
      return (seed / 233_280) * 2 * Math.PI;
    });
    this.#level = options.price / Math.exp(this.#shapeAt(options.startsAt));
    this.#ticks = [{ time: options.startsAt, price: options.price }];
  }

  /** Continues the simulated curve up to a time, for markets whose price drifts. */
  driftTo(time: number): number {
    return this.#level * Math.exp(this.#shapeAt(time));
  }

  note(time: number, price: number): void {
    this.#ticks.push({ time, price });
    if (this.#ticks.length > MAX_TICKS) this.#ticks.splice(1, MAX_TICKS / 2);
  }

  /** Restarts the drift at a price that was set by hand. */
  restart(time: number, price: number): void {
    this.#level = price / Math.exp(this.#shapeAt(time));
    this.note(time, price);
  }

  priceAt(time: number): number {
    const { startsAt, price } = this.options;
    if (time < startsAt) return price * Math.exp(this.#shapeAt(time) - this.#shapeAt(startsAt));
    return this.#ticks.findLast((tick) => tick.time <= time)!.price;
  }

  /** The candle from `start` to `end`, which is excluded. */
  candle({ start, end, dayVolume }: { start: number; end: number; dayVolume: number }): Candle {
    const invented = Math.min(end, this.options.startsAt) - start;
    const prices = [this.priceAt(start)];
    for (let sample = 1; invented > 0 && sample <= SAMPLES; sample++) {
      prices.push(this.priceAt(start + (invented * sample) / SAMPLES));
    }
    for (const { time, price } of this.#ticks) if (time > start && time < end) prices.push(price);
    const [low, high] = [Math.min(...prices), Math.max(...prices)];
    const volume =
      dayVolume * ((end - start) / (24 * HOUR_MS)) * (1 + 0.6 * Math.sin(start / HOUR_MS + this.#phases[0]!));
    return {
      open: prices[0]!,
      close: prices.at(-1)!,
      low,
      high,
      volume,
      trades: Math.ceil(volume > 0 ? Math.sqrt(volume) : 0),
    };
  }

  #shapeAt(time: number): number {
    const hours = time / HOUR_MS;
    return WAVES.reduce(
      (total, wave, index) =>
        total +
        this.options.volatility * wave.height * Math.sin((hours / wave.hours) * 2 * Math.PI + this.#phases[index]!),
      0,
    );
  }
}
