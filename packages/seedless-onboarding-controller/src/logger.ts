import { createModuleLogger, createProjectLogger } from '@nembra/controller-host';

export const projectLogger = createProjectLogger('seedless-onboarding-controller');
export { createModuleLogger };
export const log = createModuleLogger(projectLogger, 'SeedlessOnboardingController');
