import type { Hubs } from '~/util/tables';

export const REMOTE_TABLES: Hubs['remote'] = {
  channels: {},
};
