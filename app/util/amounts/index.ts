export * from './formatAmount';
export * from './formatAmountWithLocaleSeparators';
export * from './formatFiat';
export * from './separators';
