/*
 * Frames the interface of a Moxel in a sheet and turns the user's choice into the dialog's answer.
 * The type of the request decides the buttons: a default dialog leaves them to the rendered
 * content, a confirmation gets Cancel and Approve, and other types get a single OK. Answers go
 * through the interface controller, with a rejection of the approval as the fallback.
 */
import { BottomSheet, Button, ButtonRow, useTailwind } from '@nembra/design-system';
import type { MoxelDialogData } from '@nembra/moxel-utils';
import { DIALOG_APPROVAL_TYPES, type Json } from '@nembra/primitives';
import { useCallback } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import { useCurrentApprovalRequest, useHold } from '~/screens/Confirmations';
import { selectMoxel } from '~/selectors/moxels';
import type { RootState } from '~/store/types';
import { MoxelHeading } from '../names/MoxelHeading';
import { MoxelDialogSelectorsIDs as ids } from '../testIds';
import { MoxelUIRenderer } from '../ui/MoxelUIRenderer';

/** Shows a Moxel's message or question, under the Moxel's name. */
export function MoxelDialogApproval() {
  const tw = useTailwind();
  const { height } = useWindowDimensions();
  const { approvalRequest } = useCurrentApprovalRequest();
  // The defaults let the hooks below run in the same order even when there is no request; the
  // component returns only after them.
  const { id = '', origin: moxelId = '', type } = approvalRequest ?? {};
  // Hides the heading only if the Moxel is found and has the flag set to exactly true. An unknown
  // Moxel keeps its heading.
  const isUnbranded = useSelector((state: RootState) => selectMoxel(state, moxelId)?.hideMoxelBranding === true);
  const isHeld = useHold();

  const answer = useCallback(
    (value: Json) =>
      // A dialog that the Moxel has withdrawn cannot be answered. Remove it, so that it does not block other requests.
      void Engine.context.MoxelInterfaceController.resolveInterface(moxelId, id, value).catch(() =>
        Engine.rejectPendingApproval(id, undefined, { ignoreMissing: true }),
      ),
    [moxelId, id],
  );
  const isConfirmation = type === DIALOG_APPROVAL_TYPES.confirmation;
  // Refusing a confirmation answers false. Other dialogs have no yes or no, so closing them
  // answers null.
  const cancel = useCallback(() => answer(isConfirmation ? false : null), [answer, isConfirmation]);
  if (!approvalRequest) return null;
  const { id: interfaceId } = approvalRequest.requestData as MoxelDialogData;
  // A default dialog draws its footer inside the content, so the wallet's button row is left out.
  const hasOwnButtons = type === DIALOG_APPROVAL_TYPES.default;

  // The sheet takes at most 80% of the window, for example 640 of 800 points, and the content
  // shrinks so that the buttons stay in view. The hold disables only the approval of a
  // confirmation; Cancel and OK work at once.
  return (
    <BottomSheet onClose={cancel} accessibilityLabel={strings('moxels.dialog')} testID={ids.CONTAINER}>
      <View style={[tw('shrink'), { minHeight: 200, maxHeight: height * 0.8 }]}>
        {isUnbranded ? null : (
          <View style={tw('border-b border-muted px-6 pb-4 pt-4')}>
            <MoxelHeading moxelId={moxelId} />
          </View>
        )}
        <View style={tw('shrink px-2')}>
          <MoxelUIRenderer interfaceId={interfaceId} useFooter={hasOwnButtons} onCancel={cancel} />
        </View>
        {hasOwnButtons ? null : (
          <View style={tw('px-6 pt-4')}>
            <ButtonRow>
              {isConfirmation ? (
                <Button size="lg" variant="secondary" isFullWidth onPress={cancel} testID={ids.CANCEL}>
                  {strings('controls.cancel')}
                </Button>
              ) : null}
              <Button
                size="lg"
                isFullWidth
                isDisabled={isConfirmation && isHeld}
                onPress={() => answer(isConfirmation ? true : null)}
                testID={ids.CONFIRM}
              >
                {strings(isConfirmation ? 'transactions.approve' : 'controls.ok')}
              </Button>
            </ButtonRow>
          </View>
        )}
      </View>
    </BottomSheet>
  );
}
