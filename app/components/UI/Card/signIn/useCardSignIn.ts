/*
 * Takes a user from typed credentials or an account signature to a signed-in card session. Both
 * entry points run through one guarded attempt, which opens or continues the session in the
 * CardController, sends the credentials and lets goOn choose between a one-time code, onboarding
 * and leaving the screen. The step state decides whether a new session is opened, so it has to
 * change together with the controller's session. Leaving the screen cancels that session, and a
 * result that arrives later is ignored.
 */
import {
  type CardAuthResult,
  type CardCredentials,
  CardProviderError,
  CardProviderErrorCode,
  isLinkFlowOrigin,
  type LinkFlowOrigin,
} from '@nembra/card-controller';
import { CommonActions, useNavigation } from '@react-navigation/native';
import { useMutation } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { useDispatch } from 'react-redux';
import { setOnboardingId } from '~/actions/card';
import { signForCard } from '~/core/Card';
import { EngineHolder } from '~/core/Engine/holder';
import { NavigationHolder, type NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { navigateWithDetails, useParams } from '~/util/navigation/navUtils';
import { authKeys } from '../queries/cardQueries';
import { getCardProviderErrorMessage } from './getCardProviderErrorMessage';
import { useCardPostAuthRedirect } from './useCardPostAuthRedirect';

const { CARD, HOME_TABS } = RouteNames;

export type SignInStep = { type: 'credentials' } | { type: 'otp'; destination: string };

/** Handles the sign-in of one screen. The user's input is kept neither in queries nor in a log. */
export function useCardSignIn() {
  const navigation = useNavigation<NavigationReference & { reset(state: object): void }>();
  const dispatch = useDispatch();
  const found = useCardPostAuthRedirect();
  const given = useParams<NonNullable<RouteParams[typeof CARD.AUTHENTICATION]>>().postAuthRedirect;
  // Route parameters are unchecked at run time, so one that is not a valid origin is dropped. A
  // valid one wins over the origin found in the parent navigators; without either, the user ends
  // on the card's home.
  const redirect = isLinkFlowOrigin(given) ? given : found;
  const [step, setStep] = useState<SignInStep>({ type: 'credentials' });
  const [error, setError] = useState<string>();
  const [isBusy, setIsBusy] = useState(false);
  // A ref, because attempt reads it after an await, when a state value in its closure would be out
  // of date.
  const isLeft = useRef(false);
  const initiate = useSecretMutation(authKeys.initiate());
  const submit = useSecretMutation(authKeys.submit());

  useEffect(() => {
    // The ref outlives a cleanup, so it must be cleared when React runs the effect again on the
    // same instance.
    isLeft.current = false;
    return () => {
      isLeft.current = true;
      if (EngineHolder.isRunning) EngineHolder.context.CardController.cancelAuth();
    };
  }, []);

  async function attempt(sign: () => Promise<CardAuthResult>): Promise<void> {
    if (isBusy) return;
    setIsBusy(true);
    setError(undefined);
    try {
      const result = await sign();
      // A throw in goOn lands in the same catch, so a failed step change also shows an error and
      // frees the form.
      if (!isLeft.current) goOn(result);
    } catch (failure) {
      AppLogger.log('CardAuthentication::Login failed', failure);
      // The flag makes refused credentials read as a typing mistake and not as an ended session.
      setError(getCardProviderErrorMessage(failure, { isSigningIn: true }));
    }
    setIsBusy(false);
  }

  function goOn({ nextStep, onboardingRequired }: CardAuthResult): void {
    // The order matters: a pending code comes before onboarding, and onboarding before the
    // redirect.
    if (nextStep?.type === 'otp') {
      setStep({ type: 'otp', destination: nextStep.destination });
    } else if (onboardingRequired) {
      dispatch(setOnboardingId(onboardingRequired.sessionId));
      const params = { cardUserPhase: onboardingRequired.phase };
      // The reset replaces the navigator's history, so going back does not reopen the sign-in.
      navigation.reset({ index: 0, routes: [{ name: CARD.ONBOARDING.ROOT, params }] });
    } else {
      leaveTo(redirect, navigation);
    }
  }

  const send = (credentials: CardCredentials) =>
    submit(() => EngineHolder.context.CardController.submitCredentials(credentials));
  const begin = async (country: string, account?: { address: string }) => {
    const { CardController } = EngineHolder.context;
    // The capabilities are read for the selected country, so the selection must have finished
    // first.
    await CardController.setSelectedCountry(country);
    // The password must go only to an issuer that asks for one.
    const wanted = account ? 'siwe' : 'email_password';
    if (CardController.getCapabilities().authMethod !== wanted) {
      // The form shows the general network text for this code; the message here reaches only the
      // log. Neither initiateAuth nor submitCredentials runs.
      throw new CardProviderError(CardProviderErrorCode.Network, 'The issuer of the place could not be found');
    }
    return initiate(() => CardController.initiateAuth({ country, account }));
  };

  return {
    step,
    error,
    isBusy,
    clearError: () => setError(undefined),
    /** The first step begins a new session with the issuer. A code continues it. */
    signIn: ({ country, ...typed }: { country: string; email: string; password: string; otpCode?: string }) =>
      attempt(async () => {
        if (step.type !== 'otp') await begin(country);
        const { email, password, otpCode } = typed;
        return send({ type: 'email_password', email, password, ...(otpCode && { otpCode }) });
      }),
    /** For an issuer that identifies users by an account of theirs. */
    signInWithAccount: ({ country, address }: { country: string; address: string }) =>
      attempt(async () => {
        // Runs from the inside out: begin yields the challenge, signForCard signs it with the
        // address, and send submits the signature.
        return send(await signForCard(await begin(country, { address }), address));
      }),
    backToCredentials: () => {
      // Once the session is cancelled, the step must return to credentials, or the next signIn
      // would skip begin.
      EngineHolder.context.CardController.cancelAuth();
      setError(undefined);
      setStep({ type: 'credentials' });
    },
  };
}

/** The mutation cache stores inputs and results, so the password and the tokens are passed around it. */
function useSecretMutation(mutationKey: readonly string[]) {
  const work = useRef<() => Promise<void>>(async () => undefined);
  const { mutateAsync } = useMutation({ mutationKey, gcTime: 0, mutationFn: () => work.current() });
  return async <Result>(task: () => Promise<Result>): Promise<Result> => {
    let result: Result | undefined;
    // The task is stored before the mutation starts, because mutationFn takes no input and finds
    // it through the ref. The result leaves through the closure, so the mutation itself resolves
    // to nothing.
    work.current = async () => {
      result = await task();
    };
    await mutateAsync();
    // The cast holds because a failed task makes mutateAsync reject before this line.
    return result as Result;
  };
}

function leaveTo(
  redirect: LinkFlowOrigin | undefined,
  navigation: NavigationReference & { reset(state: object): void },
): void {
  // Without an origin, the history is replaced by the card's home. The home tabs are reached
  // through the root navigation, other screens through the current one.
  if (!redirect) navigation.reset({ index: 0, routes: [{ name: CARD.HOME }] });
  else if (redirect.screen === HOME_TABS) {
    const { navigation: root } = NavigationHolder;
    if (root) navigateWithDetails(root, [HOME_TABS, redirect.params], { pop: true });
  } else navigation.dispatch(CommonActions.navigate(redirect.screen, redirect.params));
}
