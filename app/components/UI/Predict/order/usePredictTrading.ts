/*
 * Forwards trading calls to the controller through one constant object, so screens can list it or
 * its methods as dependencies without extra effect runs. Only placing an order adds a step of its
 * own.
 */
import type { PredictController } from '@nembra/predict-controller';
import { EngineHolder } from '~/core/Engine/holder';
import { readMarketAgain } from '../queries/readMarketAgain';

/**
 * Takes the parameter types from the controller's method, so the wrappers follow its signature.
 */
type Arguments<Name extends keyof PredictController> = PredictController[Name] extends (...args: infer Args) => unknown
  ? Args
  : never;
const controller = () => EngineHolder.context.PredictController;

const TRADING = {
  async placeOrder(...args: Arguments<'placeOrder'>) {
    const result = await controller().placeOrder(...args);
    // The market is read again without being awaited, so the caller gets the error result without
    // delay. If placeOrder throws, this step is skipped.
    if (result.status === 'error') readMarketAgain(args[0].preview.marketId);
    return result;
  },
  claim: (...args: Arguments<'claimWithConfirmation'>) => controller().claimWithConfirmation(...args),
  getBalance: (...args: Arguments<'getBalance'>) => controller().getBalance(...args),
  previewOrder: (...args: Arguments<'previewOrder'>) => controller().previewOrder(...args),
  prepareWithdraw: () => controller().prepareWithdraw(),
  deposit: (...args: Arguments<'depositWithConfirmation'>) => controller().depositWithConfirmation(...args),
  initPayWithAnyToken: () => controller().initPayWithAnyToken(),
};

/** The controller's trading methods for screens. Always returns the same object. */
export const usePredictTrading = () => TRADING;
