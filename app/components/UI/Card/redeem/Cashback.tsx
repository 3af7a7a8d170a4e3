import { CardRedeemScreen } from './CardRedeemScreen';

export const Cashback = () => <CardRedeemScreen mode="cashback" />;
