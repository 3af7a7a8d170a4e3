import { StepScreen as AnyStepScreen, type StepScreenProps } from '~/components/UI/FormSteps';

const STEPS = 4;

type Props = Omit<StepScreenProps, 'barTitle' | 'progress'> & {
  /** One of the four steps of a first purchase: e-mail, code, personal data, address. */
  step?: number;
};

/** The layout of the native provider's steps. */
export const StepScreen = ({ step, ...screen }: Props) => (
  <AnyStepScreen {...screen} barTitle="Transak" progress={step === undefined ? undefined : { step, steps: STEPS }} />
);
