import { createModuleLogger, createProjectLogger } from '@nembra/controller-host';

export { createModuleLogger };

export const projectLogger = createProjectLogger('multichain-account-service');
export const WARNING_PREFIX = 'WARNING --';
export const ERROR_PREFIX = 'ERROR --';
