import { PayWithRowInteractive } from './PayWithRow';

/** What pays. */
export function PayWithRowComponent(_props: { isResultReady?: boolean }) {
  return <PayWithRowInteractive />;
}
