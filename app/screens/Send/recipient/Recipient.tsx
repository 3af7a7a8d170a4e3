import { Button, HelpText, Screen, TextButton, useTailwind } from '@nembra/design-system';
import { areAddressesEqual, type Hex, isEthAddress, toChecksumAddress } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import { type ScrollView, View } from 'react-native';
import { GroupLabel } from '~/component-library/components/List/GroupLabel';
import { PageTitle } from '~/component-library/components/Texts/PageTitle';
import { strings } from '~/locales/i18n';
import { isEnsName } from '~/util/ens';
import { toSearchText } from '~/util/toSearchText';
import { MoxelRecipient } from '../moxel/MoxelRecipient';
import type { SendRecipient } from '../review/findRecipientAlerts';
import { ReviewFailure } from '../review/ReviewFailure';
import { SendAlertModal } from '../review/SendAlertModal';
import { useSendReview } from '../review/useSendReview';
import { useSendContext, useSendType } from '../SendContext';
import { SendRecipientSelectorsIDs as ids } from '../testIds';
import { useSendNetworkName } from '../useSendNetworkName';
import { describeSent } from './describeSent';
import { RecipientAddressInput } from './RecipientAddressInput';
import { RecipientRow, SettledRecipientRow } from './RecipientRow';
import { getRecipientWarning, RecipientWarning } from './RecipientWarning';
import { type KnownRecipient, useRecipientGroups } from './useRecipientGroups';
import { useRecipientPageReset } from './useRecipientPageReset';
import { type RecipientInputMethod, useRecipientSelectionMetrics } from './useRecipientSelectionMetrics';
import { useResolvedRecipient } from './useResolvedRecipient';

type Field = { typed: string; method: RecipientInputMethod; isFinished?: boolean };

const EMPTY_FIELD: Field = { typed: '', method: 'manual' };

export function Recipient() {
  const { isNonEvmSendType } = useSendType();
  return isNonEvmSendType ? <MoxelRecipient /> : <EvmRecipient />;
}

/** Asks for the recipient. The typed text also searches the contacts and the user's own accounts. */
function EvmRecipient() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { asset, amount, chainId, fromAccount, predefinedRecipient } = useSendContext();
  const network = useSendNetworkName();
  const { review, cancel, isChecking, hasFailed, alertModal } = useSendReview();
  const { captureRecipientSelected } = useRecipientSelectionMetrics();
  const [field, setField] = useState<Field>(
    predefinedRecipient ? { typed: predefinedRecipient.address, method: 'qr_scan' } : EMPTY_FIELD,
  );
  // Kept apart from the text: if the same address is typed again or chosen from a list, the link's network still
  // applies.
  const [link, setLink] = useState<{ address: string; requestedChainId?: Hex } | undefined>(predefinedRecipient);
  useRecipientPageReset(useCallback(() => setField(EMPTY_FIELD), []));

  const text = field.typed.trim();
  const { recipient, error, isResolving, retry } = useResolvedRecipient(text, chainId);
  const groups = useRecipientGroups()
    .map((group) => ({ ...group, recipients: group.recipients.filter((known) => matches(known, text)) }))
    .filter(({ recipients }) => recipients.length > 0);
  const isBeingTyped = field.method === 'manual' && !field.isFinished && (groups.length > 0 || mayGoOn(text));
  const shownError = isBeingTyped ? undefined : error;

  const scroll = useRef<ScrollView>(null);
  const fieldTop = useRef(0);
  const isWrong = shownError !== undefined;
  useEffect(() => {
    // At enlarged text, the field and its error may be below the edge.
    if (isWrong) scroll.current?.scrollTo({ y: fieldTop.current, animated: true });
  }, [isWrong]);

  function change(typed: string, method: RecipientInputMethod, requestedChainId?: Hex): void {
    cancel();
    setField({ typed, method });
    if (requestedChainId) setLink({ address: typed, requestedChainId });
  }

  function reviewPaymentTo(chosen: SendRecipient): void {
    const requestedChainId = areAddressesEqual(link?.address, chosen.address) ? link?.requestedChainId : undefined;
    void review({ ...chosen, requestedChainId }, amount);
  }

  function submit(): void {
    setField({ ...field, isFinished: true });
    if (!recipient) return;
    void captureRecipientSelected(field.method);
    reviewPaymentTo(recipient);
  }

  /**
   * A pasted address without errors or warnings continues at once, like a chosen one: the confirmation shows it in
   * full.
   */
  function enter(typed: string, method: RecipientInputMethod, requestedChainId?: Hex): void {
    const isPlain = method === 'pasted' && !requestedChainId && isEthAddress(typed);
    if (isPlain && !getRecipientWarning(typed, fromAccount?.address))
      choose({ address: toChecksumAddress(typed) }, method);
    else change(typed, method, requestedChainId);
  }

  function choose({ address }: SendRecipient, method: RecipientInputMethod): void {
    change(address, method);
    void captureRecipientSelected(method);
    reviewPaymentTo({ address });
  }

  return (
    <View style={tw('flex-1')}>
      <Screen
        testID={ids.CONTAINER}
        title={strings('send.title_on', { network })}
        onBack={goBack}
        scrollRef={scroll}
        footer={
          <>
            {hasFailed ? <ReviewFailure /> : null}
            <Button
              isFullWidth
              testID={ids.REVIEW_BUTTON}
              isDisabled={!recipient}
              isLoading={isChecking}
              onPress={submit}
            >
              {strings('send.review')}
            </Button>
          </>
        }
      >
        <PageTitle
          title={strings('send.recipient_title')}
          description={strings('send.recipient_description', { what: describeSent(asset, amount), network })}
        />
        {recipient ? <RecipientWarning address={recipient.address} /> : null}
        <View
          style={tw('gap-2')}
          onLayout={({ nativeEvent }) => {
            fieldTop.current = nativeEvent.layout.y;
          }}
        >
          <RecipientAddressInput
            value={field.typed}
            isError={isWrong}
            isResolving={isResolving}
            onChange={enter}
            onSubmit={submit}
          />
          {shownError ? (
            <HelpText severity="danger" testID={ids.ERROR}>
              {shownError}
            </HelpText>
          ) : null}
          {retry ? <TextButton onPress={retry}>{strings('homepage.try_again')}</TextButton> : null}
          {recipient ? <SettledRecipientRow {...recipient} /> : null}
        </View>
        {(recipient ? [] : groups).map(({ title, inputMethod, recipients }) => (
          <View key={inputMethod}>
            <GroupLabel>{title}</GroupLabel>
            {recipients.map((known) => (
              <RecipientRow key={known.address} {...known} onPress={() => choose(known, inputMethod)} />
            ))}
          </View>
        ))}
      </Screen>
      {alertModal ? <SendAlertModal {...alertModal} /> : null}
    </View>
  );
}

function matches({ address, title }: KnownRecipient, text: string): boolean {
  const wanted = toSearchText(text);
  // A complete address with a wrong checksum matches no contact, so that its error is shown.
  return (
    toSearchText(title).includes(wanted) || (text.length < address.length && address.toLowerCase().startsWith(wanted))
  );
}

/** Whether the text can still become an address or a name. */
function mayGoOn(text: string): boolean {
  return /^[\w.-]{0,31}$|^0x[\da-f]{0,39}$/i.test(text) && !isEnsName(text);
}
