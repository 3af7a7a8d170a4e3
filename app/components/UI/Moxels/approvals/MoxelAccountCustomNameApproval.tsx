/*
 * Lets the user edit the name suggested for a new account and answers the approval with the
 * result. Cancelling or closing the sheet does not reject the request: it is accepted with
 * `success: false`, so the caller has to look at that flag.
 */
import {
  BottomSheet,
  Button,
  ButtonRow,
  Input,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { cleanLabel } from '@nembra/primitives';
import { useState } from 'react';
import { View } from 'react-native';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import { useCurrentApprovalRequest } from '~/screens/Confirmations';
import { MoxelHeading } from '../names/MoxelHeading';
import { MoxelAccountNameSelectorsIDs as ids } from '../testIds';

/** Asks the user to name an account that a Moxel adds. */
export function MoxelAccountCustomNameApproval() {
  const tw = useTailwind();
  const { approvalRequest } = useCurrentApprovalRequest();
  // Read with optional chaining because the hooks must run before the check for a missing request.
  const suggested = approvalRequest?.requestData?.moxelSuggestedAccountName;
  // The suggestion comes from the Moxel, so anything but a string becomes an empty text and the
  // rest goes through `cleanLabel`. It only sets the first value; from then on the input belongs
  // to the user.
  const [name, setName] = useState(() => cleanLabel(typeof suggested === 'string' ? suggested : ''));
  if (!approvalRequest) return null;
  const answer = (value: { success: boolean; name?: string }) =>
    void Engine.acceptPendingApproval(approvalRequest.id, value);
  const cancel = () => answer({ success: false });
  // A name of spaces alone keeps the add button disabled, and outer spaces are removed on sending:
  // ' Lantern 1 ' is answered as 'Lantern 1'.
  return (
    <BottomSheet
      isScrollable
      onClose={cancel}
      accessibilityLabel={strings('moxels.name_account')}
      testID={ids.CONTAINER}
    >
      <View style={[tw('gap-4 px-6 pt-4'), { minHeight: 200 }]}>
        <MoxelHeading moxelId={approvalRequest.origin} />
        <Text variant={TextVariant.DisplayMd} accessibilityRole="header">
          {strings('moxels.name_account')}
        </Text>
        <Text color={TextColor.TextAlternative}>{strings('moxels.name_account_note')}</Text>
        <Input
          value={name}
          onChangeText={setName}
          maxLength={60}
          accessibilityLabel={strings('moxels.account_name')}
          testID={ids.INPUT}
        />
        <ButtonRow>
          <Button size="lg" variant="secondary" isFullWidth onPress={cancel} testID={ids.CANCEL}>
            {strings('controls.cancel')}
          </Button>
          <Button
            size="lg"
            isFullWidth
            isDisabled={!name.trim()}
            onPress={() => answer({ success: true, name: name.trim() })}
            testID={ids.ADD_ACCOUNT}
          >
            {strings('moxels.add_account')}
          </Button>
        </ButtonRow>
      </View>
    </BottomSheet>
  );
}
