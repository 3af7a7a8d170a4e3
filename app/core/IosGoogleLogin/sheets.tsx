/*
 * Opens the sheets that tell a user about Google login on an old iOS version. The exported
 * functions differ in texts and icon, and pass text keys with a ready description to one shared
 * function, which translates the keys and opens an error sheet on the given navigation. The
 * descriptions are small components built on the same paragraph wrappers, so spacing and text
 * color are set in one place.
 */
import { Box, FontWeight, Text, TextColor } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { strings, type TextKey } from '~/locales/i18n';
import { navigateToSuccessErrorSheetPromise, type SuccessErrorSheetParams } from '~/util/navigation/successErrorSheet';

/**
 * Taken from the helper's own first parameter, so the type follows when the helper changes.
 */
type Navigation = Parameters<typeof navigateToSuccessErrorSheetPromise>[0];

/** Each function opens its sheet, and resolves when the user has closed it. */
export const presentIosGoogleLoginUnsupportedBlockingSheet = (navigation: Navigation) =>
  present(navigation, {
    title: 'error_sheet.ios_google_login_unsupported_blocking_title',
    description: <IosGoogleLoginUnsupportedBlockingSheetDescription />,
    button: 'error_sheet.ios_google_login_unsupported_blocking_button',
  });

/**
 * Opened instead of the sheet above when mayLogInWithGoogle is called with isRehydration true. The
 * login is refused after either of them.
 */
export const presentIosGoogleLoginUnsupportedBlockingSheetRehydration = (navigation: Navigation) =>
  present(navigation, {
    title: 'error_sheet.ios_google_login_unsupported_blocking_rehydration_title',
    description: <IosGoogleLoginUnsupportedBlockingSheetRehydrationDescription />,
    button: 'error_sheet.ios_google_login_unsupported_blocking_rehydration_button',
  });

/**
 * Opened by remindOfIosVersion while blocking is switched on. It shares its description with the
 * warning reminder below, so a change to that component shows in both sheets.
 */
export const presentIosGoogleLoginVersionErrorSheetReminder = (navigation: Navigation) =>
  present(navigation, {
    ...WARNING,
    title: 'error_sheet.ios_google_login_unsupported_error_title',
    description: <IosGoogleLoginVersionWarningDescriptionReminder />,
    button: 'error_sheet.ios_google_login_unsupported_error_button',
  });

/**
 * Closing this sheet does not stop the login: mayLogInWithGoogle waits for it and then returns
 * true.
 */
export const presentIosGoogleLoginVersionWarningSheet = (navigation: Navigation) =>
  present(navigation, {
    ...WARNING,
    title: 'error_sheet.ios_need_update_title',
    description: <IosGoogleLoginVersionWarningDescription />,
    button: 'error_sheet.ios_need_update_button',
  });

/**
 * The reminder for when blocking is switched off.
 */
export const presentIosGoogleLoginVersionWarningSheetReminder = (navigation: Navigation) =>
  present(navigation, {
    ...WARNING,
    title: 'error_sheet.ios_need_update_reminder_title',
    description: <IosGoogleLoginVersionWarningDescriptionReminder />,
    button: 'error_sheet.ios_need_update_reminder_button',
  });

/**
 * The blocking sheets do not spread this, so they pass no icon of their own. The functions above
 * may use it before its declaration because they read it only when called, after the module has
 * loaded. Without "as const" both values would widen to plain strings.
 */
const WARNING = { icon: 'Warning', iconColor: 'warning-default' } as const;

/**
 * Narrows title and button to text keys, so a caller cannot pass text that is already translated.
 */
type Sheet = Pick<SuccessErrorSheetParams, 'icon' | 'iconColor' | 'description'> & { title: TextKey; button: TextKey };

/**
 * The type is 'error' for the warnings too: WARNING changes only the icon and its color. The fixed
 * options stand after the spread, so a sheet cannot replace them.
 */
function present(navigation: Navigation, { title, button, ...sheet }: Sheet): Promise<void> {
  return navigateToSuccessErrorSheetPromise(navigation, {
    ...sheet,
    type: 'error',
    title: strings(title),
    primaryButtonLabel: strings(button),
    closeOnPrimaryButtonPress: true,
    isInteractable: false,
  });
}

const Paragraphs = ({ children }: { children: ReactNode }) => <Box gap={1}>{children}</Box>;
const Paragraph = ({ children }: { children: ReactNode }) => <Text color={TextColor.TextAlternative}>{children}</Text>;

const IosGoogleLoginUnsupportedBlockingSheetDescription = () => (
  <Paragraphs>
    <Paragraph>{strings('error_sheet.ios_google_login_unsupported_blocking_description')}</Paragraph>
    <Paragraph>{strings('error_sheet.ios_google_login_unsupported_blocking_description_2')}</Paragraph>
  </Paragraphs>
);

const IosGoogleLoginUnsupportedBlockingSheetRehydrationDescription = () => (
  <Paragraphs>
    <Paragraph>{strings('error_sheet.ios_google_login_unsupported_blocking_rehydration_description')}</Paragraph>
    <Paragraph>{strings('error_sheet.ios_google_login_unsupported_blocking_rehydration_description_2')}</Paragraph>
    <Paragraph>{strings('error_sheet.ios_google_login_unsupported_blocking_rehydration_description_3')}</Paragraph>
  </Paragraphs>
);

const BoldIosVersion = () => (
  <Text fontWeight={FontWeight.Bold}>{strings('error_sheet.ios_need_update_description_version')}</Text>
);

/**
 * JSX drops the line breaks between the three parts of the first paragraph, so any space around
 * the bold version has to be in the texts themselves.
 */
const IosGoogleLoginVersionWarningDescription = () => (
  <Paragraphs>
    <Paragraph>
      {strings('error_sheet.ios_need_update_description')}
      <BoldIosVersion />
      {strings('error_sheet.ios_need_update_description_end')}
    </Paragraph>
    <Paragraph>{strings('error_sheet.ios_need_update_description2')}</Paragraph>
  </Paragraphs>
);

const IosGoogleLoginVersionWarningDescriptionReminder = () => (
  <Paragraphs>
    <Paragraph>
      {strings('error_sheet.ios_need_update_reminder_description')}
      <BoldIosVersion />
      {strings('error_sheet.ios_need_update_reminder_description_end')}
    </Paragraph>
    <Paragraph>{strings('error_sheet.ios_need_update_reminder_description_2')}</Paragraph>
  </Paragraphs>
);
