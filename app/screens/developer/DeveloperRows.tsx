/*
 * Offers four rows that lead to the component gallery, the flag overrides, the encryption form and
 * the developer options. The rows hold translation keys and route names, not texts or components,
 * so a renamed key or route has to change here too.
 */
import { DestinationRow } from '~/components/UI/DestinationRow';
import { RouteNames } from '~/navigation/routes';
import { DeveloperRowsSelectorsIDs as ids } from './testIds';

const { SETTINGS } = RouteNames;

/** The developer rows of the settings. A release build does not contain them. */
export function DeveloperRows() {
  // The fragment adds no view of its own, so the rows are laid out directly by the parent that
  // renders them.
  return (
    <>
      <DestinationRow
        label="developer.gallery_title"
        description="developer.gallery_description"
        iconName="Code"
        target={[SETTINGS.COMPONENT_GALLERY]}
        testID={ids.GALLERY}
      />
      <DestinationRow
        label="developer.flags_title"
        description="developer.flags_description"
        iconName="Flag"
        target={[SETTINGS.FEATURE_FLAG_OVERRIDE]}
        testID={ids.FEATURE_FLAGS}
      />
      <DestinationRow
        label="developer.aes_title"
        description="developer.aes_description"
        iconName="Key"
        target={[SETTINGS.AES_CRYPTO_TEST_FORM]}
        testID={ids.AES_CRYPTO_TEST_FORM}
      />
      <DestinationRow
        label="developer.options_title"
        description="developer.options_description"
        iconName="Setting"
        target={[SETTINGS.DEVELOPER_OPTIONS]}
        testID={ids.DEVELOPER_OPTIONS}
      />
    </>
  );
}
