import { RouteNames } from '~/navigation/routes';
import { createStack, type ScreenTable } from '~/util/navigation/createStack';
import { Amount } from './amount/Amount';
import { Asset } from './asset/Asset';
import { Recipient } from './recipient/Recipient';
import { SendContextProvider } from './SendContext';

const { SEND } = RouteNames;

const Steps = createStack({ [SEND.ASSET]: Asset, [SEND.AMOUNT]: Amount, [SEND.RECIPIENT]: Recipient });

function Send() {
  return (
    <SendContextProvider>
      <Steps />
    </SendContextProvider>
  );
}

/** The screens of this room, for the navigator that holds them. */
export const SEND_SCREENS: ScreenTable = { [SEND.DEFAULT]: Object.assign(Send, { screens: Steps.screens }) };
