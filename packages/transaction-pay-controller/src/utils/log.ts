import { createProjectLogger } from '@nembra/controller-host';

export const projectLogger = createProjectLogger('transaction-pay-controller');
