import { useEffect } from 'react';
import { useDispatch, useSelector } from 'react-redux';
import { setSlippage } from '~/actions/bridge';
import { selectIsSlippageUserOverride, selectSlippage } from '~/selectors/bridge';

/** Never replaces one that is there or that the user chose. */
export function useInitialSlippage(initialSlippage: number | undefined, enabled: boolean): void {
  const dispatch = useDispatch();
  const slippage = useSelector(selectSlippage);
  const isUserOverride = useSelector(selectIsSlippageUserOverride);
  const isMissing = !slippage && !isUserOverride;
  useEffect(() => {
    if (initialSlippage !== undefined && enabled && isMissing) dispatch(setSlippage(String(initialSlippage)));
  }, [dispatch, initialSlippage, enabled, isMissing]);
}
