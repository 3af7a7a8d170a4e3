import { Messenger, type RootMessenger } from '@nembra/controller-host';
import {
  SeedlessOnboardingController,
  type SeedlessOnboardingControllerMessenger,
  type SeedlessOnboardingControllerState,
} from '@nembra/seedless-onboarding-controller';

type InitRequest = {
  state?: Partial<SeedlessOnboardingControllerState>;
  messenger: SeedlessOnboardingControllerMessenger;
};

export const seedlessOnboardingController = {
  name: 'SeedlessOnboardingController',
  getMessenger: (parent: RootMessenger): SeedlessOnboardingControllerMessenger =>
    new Messenger({ namespace: 'SeedlessOnboardingController', parent }),
  init: (request: InitRequest) => new SeedlessOnboardingController(request),
} as const;
