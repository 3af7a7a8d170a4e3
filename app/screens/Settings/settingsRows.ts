import type { Destination } from '~/components/UI/DestinationRow';
import { DEVELOPER_ROWS } from '~/screens/developer/routes';

/** The rows of the settings index, in their order. A page adds its row here and its screen to `routes.tsx`. */
export const SETTINGS_ROWS: readonly Destination[] = [...DEVELOPER_ROWS];
