import { StepScreen, type StepScreenProps } from '~/components/UI/FormSteps';
import { strings } from '~/locales/i18n';
import { CardOnboardingSelectors as ids } from '../testIds';

const STEPS = 6;

type OnboardingStepProps = Omit<StepScreenProps, 'barTitle' | 'progress' | 'action'> & {
  barTitle?: string;
  /** One of six: account, phone, documents, person, address, consent. */
  step?: number;
  action?: Partial<NonNullable<StepScreenProps['action']>> & Pick<NonNullable<StepScreenProps['action']>, 'onPress'>;
};

/** The layout of a step of the application. */
export const OnboardingStep = ({ step, action, barTitle, ...screen }: OnboardingStepProps) => (
  <StepScreen
    {...screen}
    barTitle={barTitle ?? strings('card.card_onboarding.bar_title')}
    progress={step === undefined ? undefined : { step, steps: STEPS }}
    action={
      action && {
        testID: ids.CONTINUE,
        ...action,
        label: action.label ?? strings('card.card_onboarding.continue_button'),
      }
    }
  />
);
