import { ToastSeverity, toast } from '@nembra/design-system';
import type { FormState, InputState, InterfaceState } from '@nembra/moxel-content';
import { HandlerType } from '@nembra/moxel-utils';
import { isObject, ORIGIN_NEMBRA } from '@nembra/primitives';
import { findPhrase } from '@nembra/redaction';
import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import { strings } from '~/locales/i18n';
import { selectMoxelInterface } from '~/selectors/moxels';
import type { RootState } from '~/store/types';
import { showAlert } from '~/util/alert';
import { AppLogger } from '~/util/logger';
import { useMoxelName } from '../names/useMoxelName';

/** The Moxel receives typed text after this pause. */
const TYPING_PAUSE_MS = 200;
/** This many words of the recovery phrase word list in a row are treated as a phrase. Fewer do not give one away. */
const WORDS_OF_PHRASE = 8;

type UserInputEvent =
  | { type: 'ButtonClickEvent'; name?: string }
  | { type: 'InputChangeEvent'; name: string; value: InputState | null }
  | { type: 'FormSubmitEvent'; name: string; value: FormState };

type MoxelInterfaceActions = {
  moxelId: string;
  getValue(name: string, form?: string): InputState | null | undefined;
  setValue(name: string, value: InputState | null, form?: string, isSecret?: boolean): void;
  press(button: { name?: string; type?: string; form?: string }): Promise<void>;
};

const MoxelInterfaceContext = createContext<MoxelInterfaceActions | undefined>(undefined);

export function useMoxelInterface(): MoxelInterfaceActions {
  const actions = useContext(MoxelInterfaceContext);
  if (!actions) throw new Error('A piece of a Moxel must stand in its interface');
  return actions;
}

/** Value and setter of an input. A secret value is kept only in this component, never in the store. */
export function useMoxelInput<Value extends InputState>(name: string, form?: string, isSecret = false) {
  const { getValue, setValue } = useMoxelInterface();
  const value = (getValue(name, form) ?? undefined) as Value | undefined;
  return [value, (next: Value | null) => setValue(name, next, form, isSecret)] as const;
}

/**
 * Connects the inputs below it to one Moxel interface: they show and change its state, and the Moxel receives their
 * events.
 */
export function MoxelInterfaceProvider({ interfaceId, children }: { interfaceId: string; children: ReactNode }) {
  const stored = useSelector((state: RootState) => selectMoxelInterface(state, interfaceId));
  const moxelId = stored?.moxelId ?? '';
  const name = useMoxelName(moxelId);
  const [state, setState] = useState<InterfaceState>(() => readState(interfaceId));
  const [drawn, setDrawn] = useState(stored?.content);
  const [secrets, setSecrets] = useState<Secrets>({});
  const typing = useRef<{ field: string; timer: ReturnType<typeof setTimeout>; send: () => void }>(undefined);
  const isWaiting = useRef(false);

  // The Moxel has updated its content and may have set other values. Otherwise keep the local state: the store's copy
  // lags behind the typing.
  if (stored && drawn !== stored.content) {
    setDrawn(stored.content);
    setState(readState(interfaceId));
  }

  const send = (event: UserInputEvent) =>
    Engine.controllerMessenger.call('MoxelController:handleRequest', {
      moxelId,
      origin: ORIGIN_NEMBRA,
      handler: HandlerType.OnUserInput,
      request: { jsonrpc: '2.0', method: 'onUserInput', params: { id: interfaceId, event } },
    });

  const flushTyping = () => {
    const waiting = typing.current;
    typing.current = undefined;
    clearTimeout(waiting?.timer);
    waiting?.send();
  };
  useEffect(() => () => clearTimeout(typing.current?.timer), []);

  /** Whether the typed text would complete a recovery phrase, also across several fields. */
  const isPhraseWith = (value: string, field: string, form?: string) => {
    const texts = new Map<string, unknown>();
    for (const [name, held] of Object.entries(readState(interfaceId))) {
      if (isObject(held)) for (const [inner, text] of Object.entries(held)) texts.set(toSecretKey(inner, name), text);
      else texts.set(toSecretKey(name), held);
    }
    for (const [key, secret] of Object.entries(secrets)) texts.set(key, secret);
    texts.set(toSecretKey(field, form), value);
    const typed = [...texts.values()].filter((text) => typeof text === 'string');
    return findPhrase(typed.join(' '), WORDS_OF_PHRASE) !== undefined;
  };

  const setValue = (field: string, value: InputState | null, form?: string, isSecret = false) => {
    if (typeof value === 'string' && isPhraseWith(value, field, form)) {
      showAlert({
        title: strings('moxels.phrase_refused'),
        message: strings('moxels.phrase_refused_description', { name }),
      });
      return;
    }
    if (isSecret) {
      setSecrets({ ...secrets, [toSecretKey(field, form)]: value });
    } else {
      const current = readState(interfaceId);
      const next =
        form === undefined
          ? { ...current, [field]: value }
          : { ...current, [form]: { ...(current[form] as object), [field]: value } };
      setState(next);
      Engine.context.MoxelInterfaceController.updateInterfaceState(interfaceId, next);
    }
    if (typing.current && typing.current.field !== field) flushTyping();
    clearTimeout(typing.current?.timer);
    // The error is not logged: it may repeat what the user typed.
    const tell = () =>
      void send({ type: 'InputChangeEvent', name: field, value }).catch(() =>
        AppLogger.log('A Moxel did not take an input'),
      );
    typing.current = { field, timer: setTimeout(flushTyping, TYPING_PAUSE_MS), send: tell };
  };

  const readForm = (form: string): FormState => {
    const current = readState(interfaceId);
    const fields = (Object.hasOwn(current, form) ? current[form] : {}) as FormState;
    const filled = Object.entries(fields).map(([field, value]) => [field, secrets[toSecretKey(field, form)] ?? value]);
    return Object.fromEntries(filled);
  };

  const press = async (button: { name?: string; type?: string; form?: string }) => {
    // A double tap must not send two events.
    if (isWaiting.current) return;
    isWaiting.current = true;
    flushTyping();
    // Read the form before the click is sent: the Moxel may replace the content in response.
    const submitted = button.type === 'submit' ? button.form : undefined;
    const value = submitted === undefined ? {} : readForm(submitted);
    try {
      await send({ type: 'ButtonClickEvent', name: button.name });
      if (submitted !== undefined) await send({ type: 'FormSubmitEvent', name: submitted, value });
    } catch {
      AppLogger.log('A Moxel did not take a press');
      toast({ title: strings('moxels.no_answer', { name }), severity: ToastSeverity.Danger });
    } finally {
      isWaiting.current = false;
    }
  };

  const getValue = (field: string, form?: string) => {
    const secret = secrets[toSecretKey(field, form)];
    if (secret !== undefined) return secret;
    const fields = form === undefined ? state : Object.hasOwn(state, form) ? state[form] : undefined;
    const isThere = typeof fields === 'object' && fields !== null && Object.hasOwn(fields, field);
    return isThere ? (fields as Record<string, InputState | null>)[field] : undefined;
  };
  const actions = { moxelId, getValue, setValue, press };
  return <MoxelInterfaceContext value={actions}>{children}</MoxelInterfaceContext>;
}

/** Text in password fields. The Moxel receives it, but it is kept out of the controller and the store. */
type Secrets = Record<string, InputState | null>;
const toSecretKey = (field: string, form = '') => JSON.stringify([form, field]);

function readState(interfaceId: string): InterfaceState {
  return Engine.context.MoxelInterfaceController.state.interfaces[interfaceId]?.state ?? {};
}
