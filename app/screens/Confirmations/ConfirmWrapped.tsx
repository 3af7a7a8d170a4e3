/*
 * Assembles the screen of one request from the actions its caller supplies. ConfirmWrapped runs
 * the hooks that track reading, amounts, theft and fees, wraps the confirm action with its own
 * checks, and publishes the result through ConfirmationContext. Body sits below that context and
 * the alert providers, and lays out the title, the rows of the table and the footer. Sheets opened
 * by any piece through showSheet are drawn beside the body, in the same view.
 */
import { AlarmProvider, BannerAlert, Icon, Screen, type ScreenProps, useTailwind } from '@nembra/design-system';
import type { GasFeePreference } from '@nembra/preferences-controller';
import { type ReactNode, useCallback, useRef, useState } from 'react';
import { View } from 'react-native';
import { openTable } from '~/util/tables';
import { Providers } from '~/util/tables/Providers';
import { AlertBanner } from './alerts/AlertBanner';
import { TheftWarning } from './alerts/security/TheftWarning';
import { useBatchScreening } from './alerts/security/useBatchScreening';
import { useIsKnownTheft } from './alerts/security/useSecurityAlertResponse';
import { ConfirmationAlerts } from './alerts/useConfirmationAlerts';
import { TransferProvider } from './amounts/TransferProvider';
import { useMaxTokenRefresher } from './amounts/useMaxTokenRefresher';
import { useMaxValueRefresher } from './amounts/useMaxValueRefresher';
import { ConfirmationContext, type ConfirmationContextValue, useConfirmationContext } from './ConfirmationContext';
import { usePersistGasFeePreference } from './fees/editor/usePersistGasFeePreference';
import { Footer } from './footer/Footer';
import { findView } from './info/findView';
import { Info } from './info/Info';
import { Title } from './info/Title';
import { useTitle } from './info/useTitle';
import { isAsDrawn } from './request/isAsDrawn';
import { useTransactionMetadataRequest } from './request/useTransactionMetadataRequest';
import { ConfirmationSelectorsIDs } from './testIds';
import { useDisableScroll } from './useDisableScroll';
import { useReadToEnd } from './useReadToEnd';
import { useRequestHold } from './useRequestHold';

/**
 * Each entry is a function that returns its component, so the component itself is not touched
 * until the function is called.
 */
const providers = openTable('confirm', 'providers', { transfer: () => TransferProvider });
const rows = openTable('confirm', 'rows', { alertBanner: () => AlertBanner, view: () => Info });

/**
 * The members of the context that the caller owns. ConfirmWrapped makes the others itself, and
 * replaces confirm with a wrapper of the same signature.
 */
type Shared = 'isAnswering' | 'maxValueMode' | 'confirm' | 'reject' | 'qxPayRequestInProgressNavHandler';
type Props = Pick<ConfirmationContextValue, Shared> & {
  /** The user did not open this screen, or was looking at another request a moment ago. */
  isUnexpected: boolean;
  cancellation?: string;
};

/** One request, with the context that its parts share. */
export function ConfirmWrapped({ isUnexpected, cancellation, ...actions }: Props) {
  const tw = useTailwind();
  // One slot holds the sheet, so showing a second one replaces the first, and showing undefined
  // removes it.
  const [sheet, showSheet] = useState<ReactNode>();
  const [headlessBuyError, setHeadlessBuyError] = useState<string>();
  // Splits the result in two: readOn goes into the context, while the rest is spread onto the
  // Screen that it measures. An undefined readOn means the end has been visible, which is why its
  // negation serves as isRead below.
  const { readOn, ...scroll } = useReadToEnd();
  const isHeld = useRequestHold({ isUnexpected, isRead: !readOn });
  const isCoinValueUpdating = useMaxValueRefresher(actions.maxValueMode);
  const isTokenValueUpdating = useMaxTokenRefresher(actions.maxValueMode);
  // Either refresher is enough to mark the amount as unsettled. Both hooks run on every render,
  // whatever the mode, as React requires.
  const isTransactionValueUpdating = isCoinValueUpdating || isTokenValueUpdating;
  useBatchScreening();
  const isKnownTheft = useIsKnownTheft();
  const transaction = useTransactionMetadataRequest();
  const persistFee = usePersistGasFeePreference();
  // A ref rather than state: choosing a fee draws nothing here, and confirm reads the value that
  // is current after its wait, not the one from the render in which it was created.
  const feePreference = useRef<GasFeePreference>(undefined);
  const setFeePreference = useCallback((preference: GasFeePreference | undefined) => {
    feePreference.current = preference;
  }, []);
  // Resolves to false both when the request was not sent and when the check below stops it, so a
  // caller cannot tell the two apart from the result.
  const confirm = async () => {
    // Stops before anything is signed if the transaction no longer matches what was drawn.
    // Requests without a transaction, such as signatures, skip this check.
    if (transaction && !isAsDrawn(transaction)) return false;
    const isSent = await actions.confirm();
    // The preference is saved after a successful send, so a rejected or failed transaction leaves
    // the stored one as it was. Passing undefined to setFeePreference clears the choice, and then
    // nothing is saved.
    if (isSent && transaction && feePreference.current) persistFee(transaction, feePreference.current);
    return isSent;
  };

  // When isKnownTheft flips, the element around this one changes and React mounts Body anew. State
  // held in ConfirmWrapped, such as an open sheet, survives that.
  const body = <Body cancellation={cancellation} isKnownTheft={isKnownTheft} scroll={scroll} />;
  return (
    <ConfirmationContext
      value={{
        ...actions,
        view: findView(transaction),
        confirm,
        readOn,
        isHeld,
        isTransactionValueUpdating,
        headlessBuyError,
        setHeadlessBuyError,
        setFeePreference,
        showSheet,
      }}
    >
      <Providers table={providers}>
        <ConfirmationAlerts>
          <View style={tw('flex-1')}>
            {isKnownTheft ? <AlarmProvider>{body}</AlarmProvider> : body}
            {sheet}
          </View>
        </ConfirmationAlerts>
      </Providers>
    </ConfirmationContext>
  );
}

/**
 * A component of its own because it reads the context, which a hook call in ConfirmWrapped could
 * not do: the provider is rendered by that component, not above it.
 */
function Body({
  cancellation,
  isKnownTheft,
  scroll,
}: {
  cancellation?: string;
  isKnownTheft: boolean;
  scroll: Pick<ScreenProps, 'scrollRef' | 'scrollProps'>;
}) {
  const { title } = useTitle();
  // goBack is a ref and is read at the moment of the press. A function in it takes the press;
  // false falls through to reject.
  const { view, reject, isAnswering, qxPayRequestInProgressNavHandler: goBack } = useConfirmationContext();
  // The arrow may reject the request, so it disappears while an answer is under way. It is also
  // dropped on the theft screen, even if the view asks for it.
  const hasBackArrow = view?.hasBackArrow && !isKnownTheft && !isAnswering;
  return (
    <Screen
      {...scroll}
      title={title}
      headerStartAccessory={isKnownTheft ? <Icon name="Error" size="lg" /> : undefined}
      onBack={hasBackArrow ? () => (goBack.current || reject)() : undefined}
      isScrollable={!useDisableScroll()}
      footer={<Footer />}
      testID={ConfirmationSelectorsIDs.CONTAINER}
    >
      {cancellation ? (
        <BannerAlert
          severity="warning"
          description={cancellation}
          twClassName="mb-6"
          testID={ConfirmationSelectorsIDs.REPLACED_NOTICE}
        />
      ) : null}
      {isKnownTheft ? <TheftWarning /> : <Title />}
      {rows.lines().map(([name, Row]) => (
        <Row key={name} />
      ))}
    </Screen>
  );
}
