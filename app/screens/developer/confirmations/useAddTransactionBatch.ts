/*
 * Builds a small test batch on chain 0x1 and asks for its confirmation. The caller picks the
 * loader and the transaction type; the sender, the token and the amount are fixed here. A
 * rejection by the user ends quietly, and other failures appear as a toast, so callers need not
 * catch anything.
 */
import { toast } from '@nembra/design-system';
import { type Hex, isUserRejection, ORIGIN_NEMBRA } from '@nembra/primitives';
import type { TransactionType } from '@nembra/transaction-controller';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { type ConfirmationLoader, requestConfirmation } from '~/screens/Confirmations';
import { selectSelectedInternalAccountAddress } from '~/selectors/accountsController';
import { addTransactionBatch } from '~/util/transaction-controller';
import { generateTransferData } from '~/util/transactions';

const CHAIN_ID = '0x1';
/** The dollar token of the local Ethereum chain. */
const TOKEN = '0x9cfD2b89CB80a7421d33C562c89Ce9f8B3E87259';
/**
 * 0xF4240 is 1,000,000, which is one dollar for a token with six decimals.
 */
const ONE_DOLLAR = '0xF4240';

type TestBatch = { loader: ConfirmationLoader; transactionType: TransactionType };

/** Opens the confirmation of a transaction type without its feature. All transfers go to the user's own account. */
export function useAddTransactionBatch() {
  const address = useSelector(selectSelectedInternalAccountAddress) as Hex | undefined;
  const addTransactionBatchAndNavigate = useCallback(
    async ({ loader, transactionType }: TestBatch): Promise<void> => {
      // Without a selected account there is no sender or recipient, so the press does nothing.
      if (!address) return;
      const { NetworkController } = EngineHolder.context;
      // The recipient is inside the call data, because the transaction itself goes to the token
      // contract.
      const data = generateTransferData('transfer', { toAddress: address, amount: ONE_DOLLAR }) as Hex;
      // The first transaction sends 1 wei to the user's own account; the second is the token
      // transfer and carries the requested type. A failed network lookup happens inside this
      // function, not before the request.
      const add = () =>
        addTransactionBatch({
          from: address,
          origin: ORIGIN_NEMBRA,
          networkClientId: NetworkController.findNetworkClientIdByChainId(CHAIN_ID),
          disableHook: true,
          disableSequential: true,
          transactions: [
            { params: { to: address, data: '0x', value: '0x1' } },
            { params: { to: TOKEN, data }, type: transactionType },
          ],
        });
      try {
        await requestConfirmation(add, { loader });
      } catch (error) {
        if (isUserRejection(error)) return;
        // Something thrown that is not an Error gives a toast with only its title.
        const description = error instanceof Error ? error.message : undefined;
        toast({ title: strings('developer.batch_failed'), description, severity: 'danger' });
      }
    },
    [address],
  );
  return { addTransactionBatchAndNavigate };
}
