export { CustomSlippageSheet } from './CustomSlippageSheet';
export { DefaultSlippageButtonGroup } from './DefaultSlippageButtonGroup';
export { DefaultSlippageSheet } from './DefaultSlippageSheet';
export {
  AUTO_SLIPPAGE_VALUE,
  DEFAULT_SLIPPAGE_OPTIONS,
  type SlippageConfig,
  type SlippageOption,
  slippageConfig,
} from './slippageConfig';
export { SlippageSelectorsIDs } from './testIds';
export { useGetSlippageOptions } from './useGetSlippageOptions';
export { useShouldDisableCustomSlippageConfirm } from './useShouldDisableCustomSlippageConfirm';
