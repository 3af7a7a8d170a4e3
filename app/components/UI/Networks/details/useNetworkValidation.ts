/*
 * Derives the errors, warnings and suggestions for the form anew in each render; the only state
 * held here is what the endpoints answered. An answer gets there when a caller runs probe, and the
 * following render compares it with the typed chain id. The order matters, because an answer is
 * ignored while the address has a fault, and another chain is only reported if the typed id can be
 * parsed. The faults block saving a new network, the warnings do not.
 */
import type { Hex } from '@nembra/primitives';
import { useCallback, useState } from 'react';
import { useSelector } from 'react-redux';
import { useSafeChains } from '~/hooks/useSafeChains';
import { strings } from '~/locales/i18n';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { CURRENCY_SYMBOL_BY_CHAIN_ID } from '~/util/networks';
import { findSafeChain } from '../add/addNetwork';
import { findExplorerUrlFault, findRpcUrlFault, parseChainId } from './fieldRules';
import { defaultEndpointOf, defaultExplorerOf, type NetworkForm } from './networkForm';
import { describeOtherChain, fetchEndpointChainId, inFormOf } from './probeEndpoint';

/** The errors in the form of a new network, or of the stored one with this chain id. */
export function useNetworkValidation(form: NetworkForm, storedChainId: Hex | undefined) {
  const configurations = useSelector(selectEvmNetworkConfigurationsByChainId);
  const { safeChains } = useSafeChains();
  // Chain ids by endpoint address, so that a late answer is never used for another address. Null: no answer.
  const [answers, setAnswers] = useState<Record<string, string | null>>({});
  // Must stay the same function across renders, because an effect that depends on it would
  // otherwise ask the endpoint again after each render.
  const probe = useCallback(async (url: string) => {
    const answer = await fetchEndpointChainId(url);
    setAnswers((known) => ({ ...known, [url]: answer ?? null }));
    return answer;
  }, []);

  const chainId = parseChainId(form.chainId);
  const endpoint = defaultEndpointOf(form);
  const explorer = defaultExplorerOf(form);
  // Compares the objects and not their addresses, so a second entry with the default's address
  // remains and is found as a duplicate.
  const otherUrls = form.rpcEndpoints.filter((other) => other !== endpoint).map(({ url }) => url);
  const rpcUrlFault = storedChainId ? undefined : findRpcUrlFault(endpoint.url, otherUrls);
  const explorerFault = explorer ? findExplorerUrlFault(explorer, []) : undefined;
  // Undefined means not asked yet, null means asked without an answer.
  const answer = rpcUrlFault ? undefined : answers[endpoint.url];
  const otherChain = answer && chainId ? describeOtherChain(answer, form.chainId) : undefined;
  // A stored network may keep its own chain id without counting as a duplicate of itself.
  const taken = chainId && chainId !== storedChainId ? configurations[chainId] : undefined;

  const findChainIdFault = () => {
    if (!chainId) return strings('app_settings.invalid_chain_id');
    return otherChain ?? (taken && strings('app_settings.chain_id_already_used', { name: taken.name }));
  };
  const chainIdFault = findChainIdFault();
  // With an answer of "0x89", a typed "1" leads to the suggestion "137", and a typed "0x1" to
  // "0x89".
  const answeredChainId = answer && parseChainId(answer) ? inFormOf(form.chainId, answer) : undefined;
  const listedSymbol = findSafeChain(safeChains, chainId)?.nativeCurrency.symbol;
  // The list goes before the built-in table. If neither knows the chain, there is no symbol to
  // compare and no warning.
  const knownSymbol = listedSymbol ?? (chainId && CURRENCY_SYMBOL_BY_CHAIN_ID[chainId]);
  const symbol = form.symbol.trim();
  const isNamed = Boolean(form.name.trim() && symbol);

  return {
    chainId,
    safeChains,
    probe,
    rpcUrlFault,
    explorerFault,
    chainIdFault,
    /** Only a warning, because the endpoint may answer the next time. */
    warningRpcUrl: answer === null ? strings('app_settings.failed_to_fetch_chain_id') : undefined,
    suggestedChainId: !storedChainId && (otherChain || !chainId) ? answeredChainId : undefined,
    warningSymbol: knownSymbol === symbol ? undefined : knownSymbol,
    validatedSymbol: Boolean(listedSymbol && symbol),
    // A stored network's addresses were checked when they were added.
    canSave: isNamed && (storedChainId !== undefined || !(rpcUrlFault || explorerFault || chainIdFault)),
  };
}

export type NetworkValidation = ReturnType<typeof useNetworkValidation>;
