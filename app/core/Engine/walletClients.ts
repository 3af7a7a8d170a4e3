import { addressBookController } from './controllers/address-book-controller';
import type { EngineMessenger, PersistedState } from './types';

/** One line for each core client, in the order in which they are built. */
export const defaultConfigurations = {
  addressBookController,
};

/** What the app supplies to the core clients that take options: one line for each, by the client's name. */
export function getInstanceOptions(_: { messenger: EngineMessenger; persistedState: PersistedState }) {
  return {};
}
