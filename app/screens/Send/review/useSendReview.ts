import type { Hex } from '@nembra/primitives';
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useCallback, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { requestConfirmation } from '~/screens/Confirmations';
import { AppLogger } from '~/util/logger';
import { type SendAmount, useSendContext } from '../SendContext';
import { submitEvmTransaction } from '../transfer/submitEvmTransaction';
import { findRecipientAlerts, type SendRecipient } from './findRecipientAlerts';
import type { SendAlertModalProps } from './SendAlertModal';

type Status = { isChecking?: boolean; hasFailed?: boolean; alertModal?: SendAlertModalProps };

const IDLE: Status = {};

/** The last step of a send: checks the recipient, shows the alerts, and opens the confirmation. */
export function useSendReview() {
  const { asset, chainId, fromAccount } = useSendContext();
  const navigation = useNavigation();
  const [status, setStatus] = useState(IDLE);
  const running = useRef<symbol>(undefined);

  /** Cancels a running check, because the user has changed something or left. */
  const cancel = useCallback(() => {
    running.current = undefined;
    setStatus(IDLE);
  }, []);
  useFocusEffect(useCallback(() => cancel, [cancel]));

  function fail(error: unknown): void {
    AppLogger.log('A payment could not be prepared', error);
    setStatus({ hasFailed: true });
  }

  async function review(recipient: SendRecipient, amount: SendAmount | undefined): Promise<void> {
    // The clipboard may answer after the user has gone back and changed the amount.
    if (!navigation.isFocused()) return;
    if (!asset || !chainId || !fromAccount)
      return fail(new Error('There is nothing to send, or no account to send it'));
    const payment = { asset, chainId, from: fromAccount.address as Hex, to: recipient.address, value: amount?.value };
    const confirm = () => {
      cancel();
      requestConfirmation(() => submitEvmTransaction(payment), { maxValueMode: amount?.maxValueMode }).catch(fail);
    };
    const attempt = Symbol('review');
    running.current = attempt;
    Keyboard.dismiss();
    setStatus({ isChecking: true });
    try {
      const alerts = await findRecipientAlerts(recipient, chainId);
      if (running.current !== attempt) return;
      if (alerts.length === 0) confirm();
      else setStatus({ alertModal: { alerts, address: recipient.address, onAcknowledge: confirm, onClose: cancel } });
    } catch (error) {
      if (running.current === attempt) fail(error);
    }
  }

  return {
    review,
    cancel,
    isChecking: status.isChecking === true,
    hasFailed: status.hasFailed,
    alertModal: status.alertModal,
  };
}
