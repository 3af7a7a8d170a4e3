/** What a new wallet is led through, in this order. The first is always there. */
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
/** Long enough to see that the step is done. */
export const WALLET_HOME_ONBOARDING_POST_NAV_RESUME_HOLD_MS = 900;
/** What was bought or sent a moment ago is read within this. */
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

/** No step fills the bar: something is left to do as long as it is seen. */
export const walletHomeOnboardingProgressRatioForStep = (stepIndex: number, stepCount: number): number =>
  (stepIndex + 1) / walletHomeOnboardingProgressDenominator(stepCount);

export const walletHomeOnboardingMaxPersistedStepIndex = (stepCount: number): number => Math.max(0, stepCount - 1);

export const walletHomeOnboardingCappedVisualStepIndex = (displayStepIndex: number, stepCount: number): number =>
  Math.min(displayStepIndex, walletHomeOnboardingMaxPersistedStepIndex(stepCount));

/** The step that is shown has gone from the list: nothing else is drawn in its place. */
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

/** Whether a step is done only once the user has come back from where its button leads. */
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
