/** The first steps of a new wallet, in order. The first one is always included. */
export const WALLET_HOME_ONBOARDING_ALL_STEPS = [
  { kind: 'fund', buttonLayout: 'full_width_primary' },
  { kind: 'trade', buttonLayout: 'skip_and_primary_row' },
  { kind: 'notifications', buttonLayout: 'skip_and_primary_row' },
] as const;
export type ChecklistStep = (typeof WALLET_HOME_ONBOARDING_ALL_STEPS)[number];
export type ChecklistStepKind = ChecklistStep['kind'];

export const WALLET_HOME_ONBOARDING_CHECKLIST_INTERACTION_TYPE = 'onboarding_checklist';
export const WalletHomeOnboardingChecklistSectionName = {
  ON_RAMP: 'on_ramp',
  FIRST_TRADE: 'first_trade',
  NOTIFICATIONS: 'notifications',
} as const;
type SectionName =
  (typeof WalletHomeOnboardingChecklistSectionName)[keyof typeof WalletHomeOnboardingChecklistSectionName];

const SECTION_NAMES: ReadonlyMap<string, SectionName> = new Map([
  ['fund', WalletHomeOnboardingChecklistSectionName.ON_RAMP],
  ['trade', WalletHomeOnboardingChecklistSectionName.FIRST_TRADE],
  ['notifications', WalletHomeOnboardingChecklistSectionName.NOTIFICATIONS],
]);
export const walletHomeOnboardingStepKindToHomeViewedSectionName = (kind: string) => SECTION_NAMES.get(kind);

export const WALLET_HOME_ONBOARDING_CHECKLIST_PROGRESS_BAR_MS = 400;
/** How long a finished step stays visible. */
export const WALLET_HOME_ONBOARDING_POST_NAV_RESUME_HOLD_MS = 900;
/** Time allowed for a new purchase or deposit to appear in the balance. */
export const WALLET_HOME_ONBOARDING_FUND_RETURN_BALANCE_GRACE_MS = 8_000;
export const WALLET_HOME_POST_ONBOARDING_FADE_OUT_MS = 250;
export const WALLET_HOME_POST_ONBOARDING_REVEAL_MS = 250;

export const walletHomeOnboardingVisibleSteps = ({
  includeNotificationsStep,
}: {
  includeNotificationsStep: boolean;
}): readonly ChecklistStep[] =>
  WALLET_HOME_ONBOARDING_ALL_STEPS.filter(({ kind }) => includeNotificationsStep || kind !== 'notifications');

export const walletHomeOnboardingProgressDenominator = (stepCount: number): number => Math.max(1, stepCount) + 1;

/** The bar is never full, because a step remains as long as it is visible. */
export const walletHomeOnboardingProgressRatioForStep = (stepIndex: number, stepCount: number): number =>
  (stepIndex + 1) / walletHomeOnboardingProgressDenominator(stepCount);

export const walletHomeOnboardingMaxPersistedStepIndex = (stepCount: number): number => Math.max(0, stepCount - 1);

export const walletHomeOnboardingCappedVisualStepIndex = (displayStepIndex: number, stepCount: number): number =>
  Math.min(displayStepIndex, walletHomeOnboardingMaxPersistedStepIndex(stepCount));

/** Whether the current step has been removed from the list. No other step may replace it while it is visible. */
export const walletHomeOnboardingShouldHoldRenderForDroppedStep = ({
  displayStepIndex,
  stepCount,
  includeNotificationsStep,
}: {
  displayStepIndex: number;
  stepCount: number;
  includeNotificationsStep: boolean;
}): boolean => !includeNotificationsStep && displayStepIndex > walletHomeOnboardingMaxPersistedStepIndex(stepCount);

export type ChecklistActions = {
  onFundPrimaryPress?: () => unknown;
  onTradePrimaryPress?: () => unknown;
  onNotificationsPrimaryPress?: () => unknown;
};

/** Whether a step is done only after the user returns from the screen that its button opens. */
export function walletHomeOnboardingPrimaryDeferDecision({
  hasTestOverrides,
  kind,
  onFundPrimaryPress,
  onTradePrimaryPress,
  onNotificationsPrimaryPress,
}: ChecklistActions & { hasTestOverrides: boolean; kind: ChecklistStepKind }) {
  const fundOpensOnramp = kind === 'fund' && onFundPrimaryPress !== undefined;
  const leads =
    fundOpensOnramp ||
    (kind === 'trade' && onTradePrimaryPress !== undefined) ||
    (kind === 'notifications' && onNotificationsPrimaryPress !== undefined);
  return { shouldDeferAdvanceUntilReturn: !hasTestOverrides && leads, fundOpensOnramp };
}
