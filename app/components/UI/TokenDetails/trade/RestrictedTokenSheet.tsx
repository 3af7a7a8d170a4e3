/*
 * Shows a title and a description that depend on whether a location has been detected, with a
 * single button that closes the sheet. It does not check whether the token is restricted there;
 * the caller decides when to open it.
 */
import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useRef } from 'react';
import { useSelector } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings } from '~/locales/i18n';
import { getDetectedGeolocation } from '~/selectors/geolocationController';

/** Explains that the token cannot be bought in the user's location, or that the location is unknown. */
export function RestrictedTokenSheet({ token, onClose }: { token: string; onClose: () => void }) {
  const sheet = useRef<BottomSheetRef>(null);
  const isPlaceKnown = useSelector(getDetectedGeolocation) !== undefined;
  // Becomes part of the translation keys, so both reasons need a `title` and a `description`. The
  // button's label comes from `blocked` in either case.
  const reason = isPlaceKnown ? 'blocked' : 'blocked_place_unknown';
  return (
    <TitledSheet
      ref={sheet}
      title={strings(`security_trust.${reason}.title`)}
      onClose={onClose}
      footer={
        <Button isFullWidth onPress={() => sheet.current?.onCloseBottomSheet()}>
          {strings('security_trust.blocked.close')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative}>{strings(`security_trust.${reason}.description`, { token })}</Text>
    </TitledSheet>
  );
}
