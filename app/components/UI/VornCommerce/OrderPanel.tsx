import { useState } from 'react';
import { OpenOrder } from './OpenOrder';
import { OrderForm } from './OrderForm';
import type { CommerceProps } from './types';

/** Buys VORN: shows the order form, or the open order. */
export function OrderPanel(props: CommerceProps) {
  const [text, setText] = useState('');
  const { order } = props.workflows;
  return order ? (
    <OpenOrder {...props} order={order} onCleared={setText} />
  ) : (
    <OrderForm {...props} text={text} onChange={setText} />
  );
}
