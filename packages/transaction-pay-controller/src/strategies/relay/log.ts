import { createModuleLogger } from '@nembra/controller-host';
import { projectLogger } from '../../utils/log';

export const log = createModuleLogger(projectLogger, 'relay');
