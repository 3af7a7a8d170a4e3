import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { ContactForm } from './form/ContactForm';
import { Contacts } from './list/Contacts';

/** The screens of this feature folder, for the navigator. */
export const CONTACT_SCREENS: ScreenTable = {
  [RouteNames.SETTINGS.CONTACTS]: { getComponent: () => Contacts },
  [RouteNames.SETTINGS.CONTACT_FORM]: { getComponent: () => ContactForm },
};
