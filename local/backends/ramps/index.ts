export * from './catalogue';
export {
  type BookedOrder,
  createRampBook,
  type RampAsk,
  type RampBook,
  type RampPrice,
  type RampStatus,
} from './createRampBook';
export { rampCommands } from './rampCommands';
