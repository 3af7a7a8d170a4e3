/*
 * Holds the form's state and decides when it is written to the network controller. Edited fields
 * stay in the state until save runs, while changed address lists of a stored network are written
 * at once. For a new network, save first checks the chain ids that the endpoints answer, and adds
 * the network only if the form is still the same afterwards. The probe and the verdict on the
 * fields come from useNetworkValidation.
 */
import type { Hex, NetworkConfiguration } from '@nembra/primitives';
import { useEffect, useRef, useState } from 'react';
import { onboardNetworkAction } from '~/actions/networkOnboarded';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { analytics } from '~/util/analytics';
import { AppLogger } from '~/util/logger';
import { addItemToChainIdList } from '~/util/metrics';
import { formatRpcUrlForDisplay } from '~/util/networks';
import { trackCustomNetworkAdded } from '../add/addNetwork';
import { activateNetwork, changeNetwork, reportFailedSwitch } from '../changeNetworks';
import { defaultEndpointOf, EMPTY_FORM, type NetworkForm, toNetworkForm, urlsOf } from './networkForm';
import { describeOtherChain, getRpcEndpointChainIdMatchErrorMessage } from './probeEndpoint';
import { useNetworkValidation } from './useNetworkValidation';

/** The form for a new or a stored network, with the function that saves it. */
export function useNetworkForm({ stored, onSaved }: { stored?: NetworkConfiguration; onSaved: () => void }) {
  // The initializer runs only in the first render, so a later change of the stored network does
  // not overwrite what the user has typed.
  const [form, setForm] = useState(() => (stored ? toNetworkForm(stored) : EMPTY_FORM));
  const [isSaving, setIsSaving] = useState(false);
  const [saveError, setSaveError] = useState<string>();
  const validation = useNetworkValidation(form, stored?.chainId);
  const { probe } = validation;

  // Checks the default endpoint at once: the user may be here because the network does not answer.
  const storedUrl = stored && defaultEndpointOf(form).url;
  // The address follows the form's default endpoint, so choosing another default for a stored
  // network checks that one too. A new network is not checked here.
  useEffect(() => {
    if (storedUrl) void probe(storedUrl);
  }, [storedUrl, probe]);

  // Checking the endpoints takes time, in which the user may leave or change the form.
  const wanted = useRef<NetworkForm | undefined>(undefined);
  // The cleanup runs before the effect of the next form and on unmount. A save that started with
  // an older form therefore no longer finds it in wanted.current.
  useEffect(() => {
    wanted.current = form;
    return () => {
      wanted.current = undefined;
    };
  }, [form]);

  async function doEndpointsServeChain(): Promise<boolean> {
    const { url } = defaultEndpointOf(form);
    const answer = await probe(url);
    // No error is set here, because probe has recorded the answer and the validation shows it as a
    // warning or a chain id fault. An answer of "0x89" fits a typed "137".
    if (answer === undefined || describeOtherChain(answer, form.chainId)) return false;
    // The other endpoints are asked one after another up to the first fault. Their answers do not
    // reach the validation, so the error names the address concerned.
    for (const other of form.rpcEndpoints.filter((endpoint) => endpoint.url !== url)) {
      const fault = await getRpcEndpointChainIdMatchErrorMessage(other.url, form.chainId);
      if (!fault) continue;
      setSaveError(`${formatRpcUrlForDisplay(other.url)}: ${fault}`);
      return false;
    }
    return true;
  }

  function add(chainId: Hex, names: { name: string; nativeCurrency: string }): void {
    const traits = addItemToChainIdList(chainId);
    const added = EngineHolder.context.NetworkController.addNetwork({ ...urlsOf(form), ...names, chainId });
    analytics.identify(traits);
    trackCustomNetworkAdded({ chainId, rpcUrl: defaultEndpointOf(form).url }, validation.safeChains);
    ReduxService.store.dispatch(onboardNetworkAction(chainId));
    // Not awaited, so save goes on to onSaved without waiting for the switch, and a rejection goes
    // to reportFailedSwitch instead of becoming a save error.
    activateNetwork(added).catch(reportFailedSwitch);
  }

  async function save(): Promise<void> {
    const { chainId, canSave } = validation;
    if (!chainId || !canSave || isSaving) return;
    setIsSaving(true);
    setSaveError(undefined);
    try {
      const names = { name: form.name.trim(), nativeCurrency: form.symbol.trim() };
      // Only the name and symbol are written for a stored network, as changed address lists go
      // through onUrlSheetMutationCommitted.
      if (stored) await changeNetwork(chainId, names);
      else if ((await doEndpointsServeChain()) && wanted.current === form) add(chainId, names);
      else return;
      onSaved();
    } catch (error) {
      AppLogger.error(error, 'A network could not be saved');
      setSaveError(strings('app_settings.network_save_failed'));
    } finally {
      // Also runs after the return above, so a failed check ends the saving state too.
      setIsSaving(false);
    }
  }

  return {
    form,
    validation,
    isSaving,
    saveError,
    save,
    // Merges into the latest state, so that several changes before the next render all survive.
    change(changes: Partial<NetworkForm>): void {
      setSaveError(undefined);
      setForm((present) => ({ ...present, ...changes }));
    },
    /**
     * Applies changed address lists; for a stored network they are saved at once. Resolves to false if they are
     * rejected.
     */
    async onUrlSheetMutationCommitted(next: NetworkForm): Promise<boolean> {
      try {
        if (stored) await changeNetwork(stored.chainId, urlsOf(next));
        // Comes after the write, so a rejected change leaves the form as it was. Only the address
        // lists are taken over, which keeps a name or symbol typed in the meantime.
        setForm((present) => ({ ...present, ...urlsOf(next) }));
        return true;
      } catch (error) {
        AppLogger.error(error, "A network's addresses could not be saved");
        return false;
      }
    },
  };
}
