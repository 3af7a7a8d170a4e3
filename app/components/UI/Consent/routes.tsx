/*
 * Maps the route names of the three consent sheets to their components. Each entry wraps its
 * component in a function, so whoever reads the table decides when to ask for it.
 */
import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { ExperienceEnhancerModal } from './ExperienceEnhancerModal';
import { Pna25BottomSheet } from './Pna25BottomSheet';
import { SupportConsentSheet } from './SupportConsentSheet';

export const CONSENT_SHEETS: ScreenTable = {
  [RouteNames.MODAL.PNA25_NOTICE_BOTTOM_SHEET]: { getComponent: () => Pna25BottomSheet },
  [RouteNames.MODAL.EXPERIENCE_ENHANCER]: { getComponent: () => ExperienceEnhancerModal },
  [RouteNames.SHEET.SUPPORT_CONSENT]: { getComponent: () => SupportConsentSheet },
};
