import { expect, inject, it, vi } from 'vitest';
import { readAndroidBundle } from './AndroidBundle';
import { SimulatedAndroid } from './SimulatedAndroid';

it('an open calendar stays where its user has turned to while the screen behind it is drawn anew', async () => {
  const phone = new SimulatedAndroid(readAndroidBundle(inject('androidFolder')));
  const { createElement, useState } = phone.load<typeof import('react')>('node_modules/react/index.js');
  const { AppRegistry } = phone.load<typeof import('react-native')>('node_modules/react-native/index.js');
  const { DateTimePicker } = phone.load<typeof import('~/platform/date-time-picker')>(
    'app/platform/date-time-picker/index.tsx',
  );
  let choose = (_answer: object) => {};
  const open = vi.fn(() => new Promise((resolve) => (choose = resolve)));
  Object.assign(phone.evaluate('nativeModuleProxy.RNCDatePicker') as object, { open });

  // The library takes a day of the phone's script engine only.
  const PhoneDate = phone.evaluate('Date') as DateConstructor;
  let drawAnew = () => {};
  const heard = vi.fn();
  AppRegistry.registerComponent('form', () => () => {
    const [drawing, setDrawing] = useState(1);
    drawAnew = () => setDrawing(2);
    const onChange = (_event: object, date?: Date) => heard(drawing, date?.getTime());
    return createElement(DateTimePicker, { mode: 'date', value: new PhoneDate(2000, drawing, 1), onChange });
  });
  AppRegistry.runApplication('form', { rootTag: 11, initialProps: {}, fabric: true });
  await phone.pass(100);
  drawAnew();
  await phone.pass(100);
  expect(open).toHaveBeenCalledOnce();

  const birthday = new Date(1984, 4, 6).getTime();
  choose({ action: 'dateSetAction', timestamp: birthday, utcOffset: 0 });
  await phone.pass(100);
  expect(heard).toHaveBeenCalledExactlyOnceWith(2, birthday);
});
