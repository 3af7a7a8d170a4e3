import { StepScreen as AnyStepScreen, type StepScreenProps } from '~/components/UI/FormSteps';

const STEPS = 4;

type Props = Omit<StepScreenProps, 'barTitle' | 'progress'> & {
  /** Of the four that a first purchase takes: mail address, code, person, address. */
  step?: number;
};

/** A question of the native provider. */
export const StepScreen = ({ step, ...screen }: Props) => (
  <AnyStepScreen {...screen} barTitle="Transak" progress={step === undefined ? undefined : { step, steps: STEPS }} />
);
