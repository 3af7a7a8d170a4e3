export {
  ACTION_POSITION_BY_INDEX,
  BUTTONS,
  getOrderedButtonRows,
  HOMEPAGE_ACTION_BUTTON_IDS,
  type HomepageActionButtonId,
  ROW1_BUTTON_IDS,
  ROW2_BUTTON_IDS,
} from './actions/buttons';
export {
  type HomepageAction,
  HomepageActionButton,
  type HomepageActionButtonProps,
} from './actions/HomepageActionButton';
export { HomepageActionButtonsGrid, type HomepageActions } from './actions/HomepageActionButtonsGrid';
export {
  BalanceBreakdownPanel,
  type BalanceBreakdownProps,
  BalanceBreakdownSection,
} from './breakdown/BalanceBreakdownPanel';
export { BalanceEmptyState } from './breakdown/BalanceEmptyState';
export { FirstCoin } from './breakdown/FirstCoin';
export {
  DARK_ALLOCATION_COLORS,
  getBalanceBreakdownSliceColors,
  getSliceLabel,
  LIGHT_ALLOCATION_COLORS,
  SLICE_ICON_SYMBOLS,
  SLICE_ICONS,
} from './breakdown/sliceLooks';
export { type BalanceBreakdownSlice, SLICE_ORDER, type SliceKey } from './breakdown/slices';
export { useFiatNormalizer } from './breakdown/useFiatNormalizer';
export { useHomepageBalanceBreakdownNavigation } from './breakdown/useHomepageBalanceBreakdownNavigation';
export {
  type HomepageEntryPoint,
  HomepageEntryPoints,
  type HomepageScroll,
  HomepageScrollContext,
  useHomepageScrollContext,
} from './sections/HomepageScrollContext';
export {
  HOMEPAGE_APP_SESSION_ID,
  HomepageScrollView,
  type HomepageScrollViewProps,
} from './sections/HomepageScrollView';
export { HomepageSectionTitle } from './sections/HomepageSectionTitle';
export {
  type HomepageSectionProps,
  HomepageSectionWrapper,
  type HomepageSectionWrapperProps,
  type SectionRefreshHandle,
} from './sections/HomepageSectionWrapper';
export type * from './tables';
export {
  BALANCE_BREAKDOWN_SECTION_TEST_ID,
  BALANCE_EMPTY_STATE_TEST_ID,
  HomepageActionButtonsGridTestIds,
  HomepageBalanceBreakdownTestIds,
  HomepageMoreSelectorsIDs,
  homepageSectionTitleTestId,
} from './testIds';
export { type HomeDeepLinkEffects, useHomeDeepLinkEffects } from './useHomeDeepLinkEffects';
