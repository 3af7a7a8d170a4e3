import { useEffect, useMemo, useRef, useState } from 'react';
import { setAccountNotificationsEnabled } from '~/actions/notificationServices';
import { useNotificationStoragePreferences } from '~/hooks/notifications/useNotificationStoragePreferences';
import { AppLogger } from '~/util/logger';
import { tellUnchanged } from './tellUnchanged';

/** What was chosen and is not known to be stored yet. */
type Choice = { address: string; isOn: boolean; isWritten?: boolean };
type Choices = ReadonlyMap<string, Choice>;

/**
 * Which accounts notify. One write is under way at a time, and the next takes all that was chosen meanwhile: however
 * quick the taps, what is stored ends as the last ones left it.
 */
export function useWalletActivityAccountSelection() {
  const { preferences } = useNotificationStoragePreferences();
  const latest = useRef<Choices>(new Map());
  const [choices, setChoices] = useState(latest.current);
  const isWriting = useRef(false);
  const stored = useMemo(() => {
    const accounts = preferences?.walletActivity.accounts ?? [];
    return new Set(accounts.filter(({ enabled }) => enabled).map(({ address }) => toKey(address)));
  }, [preferences]);

  const replace = (next: Choices) => {
    latest.current = next;
    setChoices(next);
  };
  const isOn = (address: string) => choices.get(toKey(address))?.isOn ?? stored.has(toKey(address));

  function choose(addresses: string[], next: boolean): void {
    const chosen = addresses.map((address) => [toKey(address), { address, isOn: next }] as const);
    replace(new Map([...latest.current, ...chosen]));
    void writeAll();
  }

  async function writeAll(): Promise<void> {
    if (isWriting.current) return;
    isWriting.current = true;
    for (let batch = listUnwritten(latest.current); batch.length > 0; batch = listUnwritten(latest.current)) {
      await write(batch.filter((choice) => choice.isOn));
      await write(batch.filter((choice) => !choice.isOn));
    }
    isWriting.current = false;
  }

  async function write(batch: Choice[]): Promise<void> {
    const [first] = batch;
    if (!first) return;
    let isWritten = true;
    try {
      await setAccountNotificationsEnabled(
        batch.map(({ address }) => address),
        first.isOn,
      );
    } catch (error) {
      AppLogger.log('The accounts that notify could not be changed', error);
      isWritten = false;
      tellUnchanged();
    }
    const next = new Map(latest.current);
    for (const choice of batch) {
      const key = toKey(choice.address);
      // A newer choice has taken its place, and has its own turn.
      if (next.get(key) !== choice) continue;
      if (isWritten) next.set(key, { ...choice, isWritten });
      else next.delete(key);
    }
    replace(next);
  }

  // From then on a switch follows what is stored, also by another phone.
  useEffect(() => {
    const waiting = [...choices].filter(([key, choice]) => !choice.isWritten || stored.has(key) !== choice.isOn);
    if (waiting.length === choices.size || latest.current !== choices) return;
    latest.current = new Map(waiting);
    setChoices(latest.current);
  }, [stored, choices]);

  return { isOn, choose };
}

const toKey = (address: string) => address.toLowerCase();
const listUnwritten = (choices: Choices) => [...choices.values()].filter(({ isWritten }) => !isWritten);
