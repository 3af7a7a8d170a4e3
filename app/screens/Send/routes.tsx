import { RouteNames } from '~/navigation/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { Amount } from './amount/Amount';
import { Asset } from './asset/Asset';
import { Recipient } from './recipient/Recipient';
import { SendContextProvider } from './SendContext';

const { SEND } = RouteNames;

const Steps = createStack({
  [SEND.ASSET]: { getComponent: () => Asset },
  [SEND.AMOUNT]: { getComponent: () => Amount },
  [SEND.RECIPIENT]: { getComponent: () => Recipient },
});

function Send() {
  return (
    <SendContextProvider>
      <Steps />
    </SendContextProvider>
  );
}

const SendFlow = Object.assign(Send, { screens: Steps.screens });

/** The screens of this feature folder, for the navigator. */
export const SEND_SCREENS: ScreenTable = { [SEND.DEFAULT]: { getComponent: () => SendFlow } };
