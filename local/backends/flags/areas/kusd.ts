/**
 * Enables conversion and lists the same three token symbols for three chains, keyed by hexadecimal
 * chain id.
 */
const on = { enabled: true, minimumVersion: '0.0.0' };
const dollars = ['USDC', 'USDT', 'DAI'];

export const kusdFlags = {
  kusdConversionEnabled: on,
  kusdConversionCtaEnabled: on,
  kusdConvertibleTokens: { '0x1': dollars, '0xe708': dollars, '0x8f': dollars },
  kusdConversionCtaTokens: { '0x1': dollars, '0xe708': dollars, '0x8f': dollars },
};
