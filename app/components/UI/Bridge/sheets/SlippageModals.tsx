import { StackActions, useNavigation } from '@react-navigation/native';
import { useDispatch, useSelector } from 'react-redux';
import { setSlippageUserOverride } from '~/actions/bridge';
import { AUTO_SLIPPAGE_VALUE, CustomSlippageSheet, DefaultSlippageSheet } from '~/components/UI/Slippage';
import { RouteNames } from '~/navigation/routes';
import { selectSlippage } from '~/selectors/bridge';
import { goBackIfFocused } from '~/util/navigation/navUtils';

const { MODALS } = RouteNames.BRIDGE;

export function SwapDefaultSlippageModal() {
  const navigation = useNavigation();
  const dispatch = useDispatch();
  const slippage = useSelector(selectSlippage) ?? AUTO_SLIPPAGE_VALUE;
  return (
    <DefaultSlippageSheet
      slippage={slippage}
      onConfirm={(chosen) => dispatch(setSlippageUserOverride(chosen))}
      onCustom={() => navigation.dispatch(StackActions.replace(MODALS.CUSTOM_SLIPPAGE_MODAL))}
      goBack={() => goBackIfFocused(navigation)}
    />
  );
}

export function SwapCustomSlippageModal() {
  const navigation = useNavigation();
  const dispatch = useDispatch();
  return (
    <CustomSlippageSheet
      slippage={useSelector(selectSlippage)}
      onConfirm={(chosen) => dispatch(setSlippageUserOverride(chosen))}
      goBack={() => goBackIfFocused(navigation)}
    />
  );
}
