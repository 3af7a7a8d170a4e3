/*
 * Lets the user replace the amount of a waiting approval. The button decides whether an edit is
 * possible and hands the decimals it found to the sheet, which can therefore rely on them. The
 * sheet keeps the text as typed, validates it on each render and passes it to `onSave`, which does
 * the actual change to the transaction. It closes once that promise resolves; if it rejects, the
 * sheet stays open with the typed text and a message, so the user can try again.
 */
import {
  type BottomSheetRef,
  Button,
  ButtonRow,
  Input,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { withDecimalMark } from '@nembra/primitives';
import { ApproveMethod } from '@nembra/transaction-controller';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { AssetType } from '~/constants/tokens';
import { useMask } from '~/hooks/useMask';
import { locale, strings } from '~/locales/i18n';
import { formatAmountMaxPrecision } from '~/util/amounts';
import { AppLogger } from '~/util/logger';
import { calcTokenAmount } from '~/util/transactions';
import { useConfirmationContext } from '../ConfirmationContext';
import { useConfirmationRequest } from '../request/useConfirmationRequest';
import { ConfirmationSheet } from '../sheets/ConfirmationSheet';
import { ApproveComponentIDs } from '../testIds';
import { ContractLogoPill } from '../tokens/ContractLogoPill';
import { useERC20TokenBalance } from '../tokens/useERC20TokenBalance';
import type { ApproveData } from './useApproveTransactionData';
import { validateSpendingCap } from './validateSpendingCap';

/**
 * `onSave` has to reject when it fails, because the sheet takes a resolved promise as saved and
 * closes.
 */
type Props = {
  approval: ApproveData;
  /** Writes the typed limit into the transaction. */
  onSave(typed: string): Promise<void>;
};

/**
 * Lets the user change the limit. Without the token's decimals it is not offered: a guess could be off by a trillion.
 */
export function EditSpendingCapButton({ approval, onSave }: Props) {
  const { showSheet, isAnswering } = useConfirmationContext();
  const { approveMethod, asset, isLoading, isRevoke } = approval;
  // Undefined for a collectible too, as its value is an id that must not be edited like an amount.
  const decimals = asset.type === AssetType.ERC20 ? asset.decimals : undefined;
  const hasAmount = approveMethod !== ApproveMethod.SET_APPROVAL_FOR_ALL;
  // The decimals are compared with undefined because 0 is valid: for a token without fractions, 12
  // simply means 12n. A plain falsy check would take the button away from such tokens.
  if (isLoading || isRevoke || decimals === undefined || !hasAmount) return null;
  return (
    <Button
      size="md"
      variant="secondary"
      startIconName="Edit"
      isDisabled={isAnswering}
      accessibilityLabel={strings('confirm.edit_spending_cap_modal.title')}
      onPress={() => showSheet(<EditSpendingCapModal approval={approval} decimals={decimals} onSave={onSave} />)}
      testID={ApproveComponentIDs.EDIT_SPENDING_CAP_BUTTON}
    >
      {strings('confirm.edit')}
    </Button>
  );
}

function EditSpendingCapModal({ approval, decimals, onSave }: Props & { decimals: number }) {
  const tw = useTailwind();
  const mask = useMask();
  const sheet = useRef<BottomSheetRef>(null);
  const { approveMethod, asset, isUnlimited, tokenAddress, value } = approval;
  const { from, networkClientId = '' } = useConfirmationRequest();
  const { tokenBalance } = useERC20TokenBalance(tokenAddress, from, networkClientId);
  // An unlimited approval starts with an empty field instead of a huge number. Any other starts
  // with the current limit in whole tokens and the locale's decimal mark: 12_500_000n at six
  // decimals becomes 12.5 or 12,5. This is only the initial state, so a later render does not
  // overwrite what the user has typed.
  const [typed, setTyped] = useState(
    isUnlimited ? '' : withDecimalMark(locale, calcTokenAmount(value, decimals).toFixed()),
  );
  const [isSaving, setIsSaving] = useState(false);
  // The line under the field shows the first that applies: the input error, this message, or the
  // token balance. Otherwise it holds a space, which keeps its height.
  const [failure, setFailure] = useState<string>();
  // An empty field is no error, so the sheet does not open in red for an unlimited approval. The
  // Save button checks for empty text separately.
  const error = typed ? validateSpendingCap(typed, decimals, approveMethod) : false;
  const close = () => sheet.current?.onCloseBottomSheet();

  async function save() {
    setIsSaving(true);
    try {
      // The decimal mark goes out as typed, so `onSave` must understand "12,5" as well as "12.5".
      await onSave(typed.trim());
      // `isSaving` stays true after a success, so nothing can be pressed a second time while the
      // sheet closes.
      close();
    } catch (error) {
      AppLogger.error(error, 'Failed to change a spending cap');
      // The user gets a general message and the log gets the error. Resetting `isSaving` below
      // unlocks the sheet again.
      setFailure(strings('confirm.edit_spending_cap_modal.failed'));
      setIsSaving(false);
    }
  }

  return (
    // The sheet blocks the Confirm button while it saves, or the old limit could be signed.
    <ConfirmationSheet
      ref={sheet}
      title={strings('confirm.edit_spending_cap_modal.title')}
      isInteractable={!isSaving}
      testID={ApproveComponentIDs.EDIT_SPENDING_CAP_MODAL}
    >
      <View style={tw('gap-4')}>
        <ContractLogoPill address={tokenAddress} />
        <Text color={TextColor.TextAlternative}>{strings(DESCRIPTIONS[approveMethod])}</Text>
        <View style={tw('gap-2')}>
          <Input
            value={typed}
            onChangeText={(text) => {
              setTyped(text);
              // The message was about the previous attempt, so it goes as soon as the text
              // changes.
              setFailure(undefined);
            }}
            keyboardType="decimal-pad"
            autoFocus
            isDisabled={isSaving}
            isError={Boolean(error || failure)}
            accessibilityLabel={strings('confirm.edit_spending_cap_modal.title')}
            textVariant={TextVariant.HeadingLg}
            endAccessory={<Text color={TextColor.TextAlternative}>{asset.displayName}</Text>}
            testID={ApproveComponentIDs.SPENDING_CAP_INPUT}
          />
          <Text
            variant={TextVariant.BodySm}
            color={error || failure ? TextColor.ErrorDefault : TextColor.TextAlternative}
          >
            {error ||
              failure ||
              (tokenBalance && tokenBalance !== '0'
                ? strings('confirm.edit_spending_cap_modal.balance', {
                    amount: mask(formatAmountMaxPrecision(locale, calcTokenAmount(tokenBalance, decimals))),
                    symbol: asset.displayName,
                  })
                : ' ')}
          </Text>
        </View>
        <ButtonRow>
          <Button size="lg" variant="secondary" isFullWidth isDisabled={isSaving} onPress={close}>
            {strings('confirm.cancel')}
          </Button>
          <Button
            size="lg"
            isFullWidth
            isDisabled={!typed.trim() || Boolean(error)}
            isLoading={isSaving}
            onPress={save}
            testID={ApproveComponentIDs.SAVE_SPENDING_CAP_BUTTON}
          >
            {strings('confirm.save')}
          </Button>
        </ButtonRow>
      </View>
    </ConfirmationSheet>
  );
}

/**
 * The keys are the values of `ApproveMethod`, and `satisfies` turns a method without a text into a
 * type error. The entry for `setApprovalForAll` is there for that type alone, since the button
 * does not open the sheet for it.
 */
const DESCRIPTIONS = {
  approve: 'confirm.edit_spending_cap_modal.description',
  permit2Approve: 'confirm.edit_spending_cap_modal.description',
  setApprovalForAll: 'confirm.edit_spending_cap_modal.description',
  increaseAllowance: 'confirm.edit_spending_cap_modal.description_increase',
  decreaseAllowance: 'confirm.edit_spending_cap_modal.description_decrease',
} as const satisfies Record<ApproveMethod, string>;
