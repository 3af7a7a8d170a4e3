import { CardRedeemScreen } from './CardRedeemScreen';

export const CreditRedeem = () => <CardRedeemScreen mode="credit" />;
