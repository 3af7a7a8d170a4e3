export * from './formatAmount';
export * from './formatAmountWithLocaleSeparators';
export * from './formatFiat';
