/*
 * Creates the one logger that this package's modules import.
 */
import { createProjectLogger } from '@nembra/controller-host';

export const log = createProjectLogger('assets-controller');
