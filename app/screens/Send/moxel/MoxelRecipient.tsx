import { Button, HelpText, Input, Screen, SegmentedControl, useTailwind } from '@nembra/design-system';
import { InputFaultCode, type MemoKind } from '@nembra/keyring-records';
import { type CaipAssetType, XlmScope } from '@nembra/primitives';
import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useCallback, useMemo, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { GroupLabel } from '~/component-library/components/List/GroupLabel';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { askWalletMoxel } from '~/core/Moxels';
import { strings } from '~/locales/i18n';
import { navigateToActivityAfterConfirmation } from '~/screens/Confirmations';
import { selectAccountGroupWithInternalAccounts } from '~/selectors/accountTreeController';
import { AppLogger } from '~/util/logger';
import { describeSent } from '../recipient/describeSent';
import { RecipientAddressInput } from '../recipient/RecipientAddressInput';
import { RecipientRow } from '../recipient/RecipientRow';
import { useRecipientPageReset } from '../recipient/useRecipientPageReset';
import { type RecipientInputMethod, useRecipientSelectionMetrics } from '../recipient/useRecipientSelectionMetrics';
import { ReviewFailure } from '../review/ReviewFailure';
import { useSendContext } from '../SendContext';
import { SendRecipientSelectorsIDs as ids } from '../testIds';
import { useSendNetworkName } from '../useSendNetworkName';
import { sendMultichainTransactionForReview } from './requests';

type Field = { typed: string; method: RecipientInputMethod };
/** `reviewed` is the recipient of the payment that is being reviewed or sent. */
type Status = { reviewed?: string; hasFailed?: boolean; isUncertain?: boolean; refusal?: string };

const EMPTY_FIELD: Field = { typed: '', method: 'manual' };

/** Asks for the recipient of a non-EVM asset. The chain's Moxel checks the address and shows the payment for review. */
export function MoxelRecipient() {
  const tw = useTailwind();
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { asset, amount, fromAccount, predefinedRecipient } = useSendContext();
  const network = useSendNetworkName();
  const { captureRecipientSelected } = useRecipientSelectionMetrics();
  const [field, setField] = useState<Field>(
    predefinedRecipient ? { typed: predefinedRecipient.address, method: 'qr_scan' } : EMPTY_FIELD,
  );
  const [memo, setMemo] = useState('');
  const [memoKind, setMemoKind] = useState<MemoKind>();
  const [{ reviewed, hasFailed, isUncertain, refusal }, setStatus] = useState<Status>({});
  const isReviewing = reviewed !== undefined;
  useRecipientPageReset(useCallback(() => setField(EMPTY_FIELD), []));

  const address = field.typed.trim();
  const { isValid, fault, isChecking } = useAddressCheck(address);
  const own = useOwnRecipients();
  const hasMemo = asset?.chainId === XlmScope.Pubnet;
  // A payment whose memo has the wrong type may never be credited, and only the recipient knows which type is right.
  const isMemoAmbiguous = hasMemo && isMemoNumber(memo.trim());
  const isReady = isValid && !(isMemoAmbiguous && !memoKind);

  function change(typed: string, method: RecipientInputMethod): void {
    setStatus({});
    setField({ typed, method });
  }

  async function review(toAddress: string): Promise<void> {
    if (!asset || !fromAccount || !amount || isReviewing) return;
    setStatus({ reviewed: toAddress });
    try {
      const answer = await sendMultichainTransactionForReview(fromAccount, {
        fromAccountId: fromAccount.id,
        toAddress,
        amount: amount.value,
        assetId: asset.address as CaipAssetType,
        ...(amount.maxValueMode && { isMax: true }),
        ...(hasMemo && memo.trim() && { memo: memo.trim() }),
        ...(isMemoAmbiguous && { memoKind }),
      });
      if (answer.status === 'submitted') return navigateToActivityAfterConfirmation(navigation);
      if (answer.status === 'unknown') return setStatus({ isUncertain: true });
      setStatus(
        answer.status === 'refused' ? { refusal: answer.errors[0]?.message, hasFailed: !answer.errors[0] } : {},
      );
    } catch (error) {
      AppLogger.log('A payment could not be reviewed', error);
      setStatus({ hasFailed: true });
    }
  }

  function submit(): void {
    if (!isReady) return;
    void captureRecipientSelected(field.method);
    void review(address);
  }

  return (
    <Screen
      testID={ids.CONTAINER}
      title={strings('send.title_on', { network })}
      onBack={navigation.goBack}
      footer={
        <>
          {hasFailed || isUncertain ? <ReviewFailure isUncertain={isUncertain} /> : null}
          {refusal ? (
            <HelpText severity="danger" testID={ids.REFUSAL}>
              {refusal}
            </HelpText>
          ) : null}
          <Button isFullWidth testID={ids.REVIEW_BUTTON} isDisabled={!isReady} isLoading={isReviewing} onPress={submit}>
            {strings('send.review')}
          </Button>
        </>
      }
    >
      <PageTitle
        title={strings('send.recipient_title')}
        description={strings('send.recipient_description', { what: describeSent(asset, amount), network })}
      />
      <View style={tw('gap-2')}>
        <RecipientAddressInput
          // The field is emptied when the review closes, while the payment is still being sent.
          value={reviewed ?? field.typed}
          isError={fault !== undefined}
          isResolving={isChecking}
          isReadOnly={isReviewing}
          onChange={change}
          onSubmit={submit}
        />
        {fault ? (
          <HelpText severity="danger" testID={ids.ERROR}>
            {fault}
          </HelpText>
        ) : null}
        {hasMemo ? (
          <>
            <Input
              testID={ids.MEMO_INPUT}
              accessibilityLabel={strings('send.memo')}
              placeholder={strings('send.memo')}
              isReadOnly={isReviewing}
              value={memo}
              onChangeText={setMemo}
            />
            {isMemoAmbiguous ? (
              <>
                <SegmentedControl<MemoKind | ''>
                  testID={ids.MEMO_KIND}
                  accessibilityLabel={strings('send.memo_kind')}
                  options={[
                    { value: 'number', label: strings('send.memo_number') },
                    { value: 'text', label: strings('send.memo_text') },
                  ]}
                  value={memoKind ?? ''}
                  onChange={(kind) => setMemoKind(kind || undefined)}
                />
                <HelpText>{strings('send.memo_kind_note')}</HelpText>
              </>
            ) : (
              <HelpText>{strings('send.memo_note')}</HelpText>
            )}
          </>
        ) : null}
      </View>
      {address === '' && !isReviewing && own.length > 0 ? (
        <View>
          <GroupLabel>{strings('send.own_accounts')}</GroupLabel>
          {own.map((known) => (
            <RecipientRow
              key={known.address}
              {...known}
              onPress={() => {
                change(known.address, 'select_account');
                void captureRecipientSelected('select_account');
              }}
            />
          ))}
        </View>
      ) : null}
    </Screen>
  );
}

const HIGHEST_MEMO = 2n ** 64n - 1n;

/** Whether the memo could also be sent as a number. */
const isMemoNumber = (memo: string): boolean => /^(0|[1-9]\d{0,19})$/.test(memo) && BigInt(memo) <= HIGHEST_MEMO;

/**
 * The Moxel's check of an address. If the Moxel cannot check it, the user may continue: the review rejects an invalid
 * one.
 */
function useAddressCheck(value: string): { isValid: boolean; fault?: string; isChecking: boolean } {
  const { asset, fromAccount } = useSendContext();
  const assetId = asset?.address as CaipAssetType | undefined;
  const { data, isError, isFetching } = useQuery({
    queryKey: ['recipientAddress', fromAccount?.id, assetId, value],
    queryFn: () => askWalletMoxel(fromAccount!, 'onAddressInput', { value, accountId: fromAccount!.id, assetId }),
    enabled: value !== '' && fromAccount !== undefined,
    gcTime: 0,
    staleTime: 0,
    retry: false,
    networkMode: 'always',
  });
  const error = data?.errors.find(({ code }) => code !== InputFaultCode.Unavailable);
  return {
    isValid: value !== '' && !isFetching && (isError || (data !== undefined && !error)),
    fault: error?.message,
    isChecking: isFetching,
  };
}

/** The user's other accounts on the chain. */
function useOwnRecipients(): { address: string; title: string }[] {
  const { asset, fromAccount } = useSendContext();
  const groups = useSelector(selectAccountGroupWithInternalAccounts);
  return useMemo(
    () =>
      groups.flatMap(({ accounts, metadata }) =>
        accounts
          .filter(({ id, scopes }) => id !== fromAccount?.id && scopes.some((scope) => scope === asset?.chainId))
          .map(({ address }) => ({ address, title: metadata.name })),
      ),
    [asset?.chainId, fromAccount?.id, groups],
  );
}
