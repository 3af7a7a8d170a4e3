/*
 * Holds the settings of the swap tests: flag keys, what each variant changes, names for reports
 * and the events that carry a group. The variant tables are keyed by the same `control` and
 * `treatment` strings that the mappings accept as valid groups. The mappings are built by one
 * helper, so they share a base of two events and differ only in the flag key and the events added
 * to it.
 */
import { UnifiedSwapBridgeEventName } from '@nembra/bridge-controller';
import { EVENT_NAME } from '~/core/Analytics';
import type { ABTestAnalyticsMapping, ABTestExposureOptions } from '../types';

/**
 * One object serves all the exported variant constants below and the helper's valid groups. A
 * third group added here would become valid in every mapping built by `createMapping`, so a test
 * that needs one should get its own object.
 */
const variants = { Control: 'control', Treatment: 'treatment' } as const;
export const NumpadQuickActionsVariant = variants;
export const SwapsHapticsVariant = variants;
export const TokenSelectorBalanceLayoutVariant = variants;
export const ChainValueOrderVariant = variants;

export const ASSET_VIEWED_PROPERTY = { TRADE_TYPE: 'trade_type' } as const;

export const NUMPAD_QUICK_ACTIONS_AB_KEY = 'swapsSWAPS4135AbtestNumpadQuickAmounts';
/** In percent of the balance. */
export const NUMPAD_QUICK_ACTIONS_VARIANTS = { control: [25, 50, 75, 'MAX'], treatment: [50, 75, 90, 'MAX'] } as const;
/**
 * Also four choices, but with a number in place of 'MAX': control ends in 90 and treatment in 95.
 * The third treatment value is 85 here, not 90 as above.
 */
export const NUMPAD_QUICK_ACTIONS_NO_MAX_VARIANTS = { control: [25, 50, 75, 90], treatment: [50, 75, 85, 95] } as const;

export const SWAPS_HAPTICS_AB_KEY = 'swapsSWAPS4780AbtestSwapHaptics';
export const SWAPS_HAPTICS_VARIANTS = {
  control: { enableSwapHaptics: false },
  treatment: { enableSwapHaptics: true },
} as const;
export const SWAPS_HAPTICS_EXPOSURE_METADATA: ABTestExposureOptions = {
  experimentName: 'Swap Haptics V1',
  variationNames: {
    control: 'No swap-specific haptics',
    treatment: 'High-signal haptics (toggle, flip, tx lifecycle)',
  },
};

export const TOKEN_SELECTOR_BALANCE_LAYOUT_AB_KEY = 'swapsSWAPS4242AbtestTokenSelectorBalanceLayout';
/**
 * Treatment switches both settings together, so a difference in results can't be credited to one
 * of them alone.
 */
export const TOKEN_SELECTOR_BALANCE_LAYOUT_VARIANTS = {
  control: { showTokenBalanceFirst: false, removeTickerFromTokenBalance: false },
  treatment: { showTokenBalanceFirst: true, removeTickerFromTokenBalance: true },
} as const;

export const CHAIN_VALUE_ORDER_AB_KEY = 'swapsSWAPS4825AbtestChainValueOrder';
export const CHAIN_VALUE_ORDER_VARIANTS = {
  control: { orderByValue: false },
  treatment: { orderByValue: true },
} as const;
export const CHAIN_VALUE_ORDER_EXPOSURE_METADATA: ABTestExposureOptions = {
  experimentName: 'Chain Value Order',
  variationNames: {
    control: 'LaunchDarkly chain ranking',
    treatment: 'Holdings value with remote position overrides',
  },
};

export const SWAPS_CTA_BUTTON_COLOR_AB_KEY = 'swapsSWAPS4784AbtestCTAButtonColor';
export const SwapsCtaButtonColorVariant = variants;
export const SWAPS_CTA_BUTTON_COLOR_VARIANTS = {
  control: { hasSuccessColor: false },
  treatment: { hasSuccessColor: true },
} as const;
export const SWAPS_CTA_BUTTON_COLOR_EXPOSURE_METADATA: ABTestExposureOptions = {
  experimentName: 'Swap CTA Button Color',
  variationNames: { control: 'Current primary', treatment: 'Green success' },
};

/** The tests that change the swap screens. Each swap's events name those in which the user takes part. */
export const SWAPS_AB_TEST_KEYS = [
  NUMPAD_QUICK_ACTIONS_AB_KEY,
  SWAPS_HAPTICS_AB_KEY,
  TOKEN_SELECTOR_BALANCE_LAYOUT_AB_KEY,
  CHAIN_VALUE_ORDER_AB_KEY,
  SWAPS_CTA_BUTTON_COLOR_AB_KEY,
] as const;

/**
 * Extra events are appended to the two shared ones. Only the asset event has a condition: with
 * `trade_type` 'Swaps' it carries the test, with another value it doesn't. The added events have
 * no condition.
 */
const createMapping = (flagKey: string, ...eventNames: string[]): ABTestAnalyticsMapping => ({
  flagKey,
  validVariants: Object.values(variants),
  eventNames: [EVENT_NAME.SWAP_PAGE_VIEWED, EVENT_NAME.ASSET_VIEWED, ...eventNames],
  eventPropertyRequirements: { [EVENT_NAME.ASSET_VIEWED]: { [ASSET_VIEWED_PROPERTY.TRADE_TYPE]: 'Swaps' } },
});
const events = UnifiedSwapBridgeEventName;

/**
 * With no extra events, this test is carried by the swap page view and the matching asset views
 * alone.
 */
export const NUMPAD_QUICK_ACTIONS_AB_TEST_ANALYTICS_MAPPING = createMapping(NUMPAD_QUICK_ACTIONS_AB_KEY);
export const SWAPS_HAPTICS_AB_TEST_ANALYTICS_MAPPING = createMapping(
  SWAPS_HAPTICS_AB_KEY,
  events.FiatCryptoToggleClicked,
  events.Submitted,
  events.Completed,
  events.Failed,
);
export const TOKEN_SELECTOR_BALANCE_LAYOUT_AB_TEST_ANALYTICS_MAPPING = createMapping(
  TOKEN_SELECTOR_BALANCE_LAYOUT_AB_KEY,
);
export const CHAIN_VALUE_ORDER_AB_TEST_ANALYTICS_MAPPING = createMapping(
  CHAIN_VALUE_ORDER_AB_KEY,
  events.AssetPickerOpened,
  events.QuotesRequested,
  events.QuotesReceived,
  events.Submitted,
  events.Completed,
);
