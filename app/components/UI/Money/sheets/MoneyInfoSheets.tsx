/*
 * Explains single topics of the money account, such as the rate, the balance or a regional block,
 * in sheets with one layout. Each exported sheet only chooses texts and test ids, two of them
 * depending on route parameters, and leaves the rest to a shared component. That component owns
 * the closing: its button closes the sheet first and runs an action, if one was given, afterwards.
 */
import { type BottomSheetRef, Button, Text, TextColor } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useRef } from 'react';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { strings, type TextKey } from '~/locales/i18n';
import type { RouteNames, RouteParams } from '~/navigation/routes';
import { ensureMonadKusdListed, formatNoFeeTokenBullets, MONEY_NO_FEE_TOKENS_FALLBACK } from '~/util/money';
import { useParams } from '~/util/navigation/navUtils';
import { openMoneyHome } from '../navigation';
import {
  MoneyApyInfoSheetTestIds,
  MoneyBalanceInfoSheetTestIds,
  MoneyEarnCryptoInfoSheetTestIds,
  MoneyEarningsInfoSheetTestIds,
  MoneyGeoBlockSheetTestIds,
} from '../testIds';

type InfoSheetProps = {
  title: string;
  text: string;
  /**
   * Only the container and the button must have an id. A part whose id is left out is rendered all
   * the same, just without one.
   */
  testIds: { container: string; title?: string; body?: string; button: string; close?: string };
  /** Replaces the "Got it" button. `onPress` runs once the sheet has closed. */
  action?: { label: string; onPress: () => void };
};

/**
 * Without an action the button passes undefined to the close call, so it does nothing but close
 * the sheet.
 */
function InfoSheet({ title, text, testIds, action }: InfoSheetProps) {
  const { goBack } = useNavigation();
  const sheet = useRef<BottomSheetRef>(null);
  return (
    <TitledSheet
      ref={sheet}
      title={title}
      titleProps={{ testID: testIds.title }}
      closeButtonProps={{ testID: testIds.close }}
      goBack={goBack}
      testID={testIds.container}
      footer={
        <Button
          size="lg"
          isFullWidth
          onPress={() => sheet.current?.onCloseBottomSheet(action?.onPress)}
          testID={testIds.button}
        >
          {action?.label ?? strings('money.got_it')}
        </Button>
      }
    >
      <Text color={TextColor.TextAlternative} testID={testIds.body}>
        {text}
      </Text>
    </TitledSheet>
  );
}

export function MoneyApyInfoSheet() {
  const { CONTAINER } = MoneyApyInfoSheetTestIds;
  return (
    <InfoSheet
      title={strings('money.sheets.apy_title')}
      text={strings('money.sheets.apy_text')}
      testIds={{ container: CONTAINER, button: `${CONTAINER}-button` }}
    />
  );
}

/**
 * Keyed by the `about` parameter of the route. A new value of that parameter needs an entry here:
 * the cast at the lookup keeps the type checker from noticing a missing one, and destructuring it
 * would throw.
 */
const EARNINGS: Record<string, [title: TextKey, text: TextKey]> = {
  month: ['money.sheets.earnings_title', 'money.sheets.earnings_month_text'],
  lifetime: ['money.sheets.earnings_title', 'money.sheets.earnings_text'],
  estimate: ['money.sheets.estimate_title', 'money.sheets.estimate_text'],
};

export function MoneyEarningsInfoSheet() {
  // Opened without parameters, the sheet explains the lifetime earnings.
  const { about } = useParams<RouteParams[typeof RouteNames.MONEY.MODALS.EARNINGS_INFO_SHEET]>({ about: 'lifetime' });
  const { CONTAINER, BODY } = MoneyEarningsInfoSheetTestIds;
  const [title, text] = EARNINGS[about] as [TextKey, TextKey];
  return (
    <InfoSheet
      title={strings(title)}
      text={strings(text)}
      testIds={{ container: CONTAINER, body: BODY, button: `${CONTAINER}-button` }}
    />
  );
}

export function MoneyBalanceInfoSheet() {
  const { CONTAINER, TITLE, BODY } = MoneyBalanceInfoSheetTestIds;
  return (
    <InfoSheet
      title={strings('money.sheets.balance_title')}
      text={strings('money.sheets.balance_text')}
      testIds={{ container: CONTAINER, title: TITLE, body: BODY, button: `${CONTAINER}-button` }}
    />
  );
}

/**
 * Built once when the module loads, and from the fallback list, so the text doesn't change while
 * the app runs.
 */
const noFeeTokens = formatNoFeeTokenBullets(ensureMonadKusdListed(MONEY_NO_FEE_TOKENS_FALLBACK));

/** Explains how crypto in the wallet could earn, or what happens to it when it is deposited. */
export function MoneyEarnCryptoInfoSheet() {
  // Any variant other than 'deposit', including none, gets the general explanation.
  const { variant } = useParams<{ variant?: string }>();
  const isDeposit = variant === 'deposit';
  const { CONTAINER, TITLE, BODY, MONEY_HOME_BUTTON } = MoneyEarnCryptoInfoSheetTestIds;
  // For a deposit the text has three parts separated by blank lines: what happens, the heading for
  // tokens without a fee, and their list. The button keeps the same test id in both variants,
  // although it leads to the money home only outside a deposit.
  return (
    <InfoSheet
      title={strings('money.sheets.earn_crypto_title')}
      text={
        isDeposit
          ? [strings('money.sheets.earn_crypto_deposit_text'), strings('money.sheets.no_fee_tokens'), noFeeTokens].join(
              '\n\n',
            )
          : strings('money.sheets.earn_crypto_text')
      }
      testIds={{ container: CONTAINER, title: TITLE, body: BODY, button: MONEY_HOME_BUTTON }}
      // The deposit is still open below this sheet.
      action={isDeposit ? undefined : { label: strings('money.sheets.money_home'), onPress: () => openMoneyHome() }}
    />
  );
}

/**
 * No action is passed, so the button with the "continue" id only closes the sheet and leaves the
 * user where they were.
 */
export function MoneyGeoBlockSheet() {
  const { SHEET, TITLE, BODY, CLOSE_BUTTON, CONTINUE_BUTTON } = MoneyGeoBlockSheetTestIds;
  return (
    <InfoSheet
      title={strings('money.sheets.geo_title')}
      text={strings('money.sheets.geo_text')}
      testIds={{ container: SHEET, title: TITLE, body: BODY, close: CLOSE_BUTTON, button: CONTINUE_BUTTON }}
    />
  );
}
