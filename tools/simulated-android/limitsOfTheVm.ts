/** A script that removes from a new context what Node has and the phone's VM lacks. */
export const LIMITS_OF_THE_VM = `{
  for (const name of ['WebAssembly', 'FinalizationRegistry', 'Iterator']) delete globalThis[name];
  delete Object.groupBy;
  delete Map.groupBy;
  delete Array.fromAsync;
  delete Array.prototype.toSorted;

  const iterators = Object.getPrototypeOf(Object.getPrototypeOf([].values()));
  for (const name of Object.getOwnPropertyNames(iterators)) delete iterators[name];

  // The well-known symbols cannot be deleted, so the function that carries them is replaced.
  const { dispose, asyncDispose, ...symbols } = Object.getOwnPropertyDescriptors(Symbol);
  const createSymbol = Symbol;
  globalThis.Symbol = Object.defineProperties((name) => createSymbol(name), symbols);

  const { NumberFormat, DateTimeFormat, Collator, getCanonicalLocales } = Intl;
  function NumberFormatOfDoubles(locales, options = {}) {
    const currencyDisplay = options.currencyDisplay === 'narrowSymbol' ? 'symbol' : options.currencyDisplay;
    const full = new NumberFormat(locales, { ...options, currencyDisplay });
    // The plus makes a double of a text, and throws for a bigint.
    return {
      format: (value) => full.format(+value),
      formatToParts: (value) => full.formatToParts(+value),
      resolvedOptions: () => full.resolvedOptions(),
    };
  }
  NumberFormatOfDoubles.supportedLocalesOf = NumberFormat.supportedLocalesOf;
  globalThis.Intl = { NumberFormat: NumberFormatOfDoubles, DateTimeFormat, Collator, getCanonicalLocales };
}`;
