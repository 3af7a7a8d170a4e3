/*
 * Pairs each of two home notices with a hook that tells whether it is due and a function that
 * opens it. Both openers go through the root modal flow and name the sheet as its nested screen,
 * so the caller supplies only `navigate`.
 */
import { useSelector } from 'react-redux';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectIsMarketingConsentDue, selectShouldShowPna25Notice } from '~/selectors/legalNotices';

const { MODAL } = RouteNames;

type Navigate = NavigationReference['navigate'];

/** Whether the home must show the privacy notice. */
export const usePna25BottomSheet = (): boolean => useSelector(selectShouldShowPna25Notice);

export const pna25Sheet = {
  useIsDue: usePna25BottomSheet,
  open: (navigate: Navigate) => navigate(MODAL.ROOT_MODAL_FLOW, { screen: MODAL.PNA25_NOTICE_BOTTOM_SHEET }),
};

export const marketingConsentSheet = {
  useIsDue: (): boolean => useSelector(selectIsMarketingConsentDue),
  open: (navigate: Navigate) => navigate(MODAL.ROOT_MODAL_FLOW, { screen: MODAL.EXPERIENCE_ENHANCER }),
};
