import {
  AccountSelector,
  Address,
  AddressInput,
  Avatar,
  Banner,
  Bold,
  Box,
  Button,
  Card,
  Checkbox,
  CollapsibleSection,
  Container,
  Copyable,
  DateTimePicker,
  Divider,
  Dropdown,
  Field,
  Footer,
  Form,
  Heading,
  Icon,
  Image,
  Input,
  Italic,
  Link,
  type MoxelElement,
  Option,
  Radio,
  RadioGroup,
  Row,
  Section,
  Selector,
  SelectorOption,
  Skeleton,
  Spinner,
  Text,
  Tooltip,
  Value,
} from '@nembra/moxel-sdk';

const ACCOUNT = 'eip155:1:0x70997970C51812dc3A010C7d01b50e0d17dc79C8' as const;
const PICTURE =
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 80 40"><path d="M0 30 Q20 0 40 20 T80 10" fill="none" stroke="#1f7a6d" stroke-width="4"/></svg>';

export const greetingForm = (): MoxelElement =>
  Form({
    name: 'greeting',
    children: [
      Field({ label: 'Your name', children: Input({ name: 'name', placeholder: 'Ada' }) }),
      Button({ type: 'submit', name: 'greet', children: 'Greet me' }),
    ],
  });

/** One element of each type, with realistic content. */
export const everyElement = ({ name, jobs = 0 }: { name?: string; jobs?: number }): MoxelElement =>
  Container({
    children: [
      Box({
        children: [
          Heading({ size: 'lg', children: name ? `Hello, ${name}` : 'Hello' }),
          Text({ children: ['Plain, ', Bold({ children: 'bold' }), ', ', Italic({ children: 'italic' }), '.'] }),
          Banner({ title: 'All is well', severity: 'success', children: Text({ children: `${jobs} jobs have run.` }) }),
          Section({
            children: [
              Row({ label: 'Balance', children: Value({ value: '1.5 ETH', extra: '$3,000' }) }),
              Row({ label: 'Account', tooltip: 'Only an example', children: Address({ address: ACCOUNT }) }),
              Divider({}),
              Box({
                direction: 'horizontal',
                children: [Avatar({ address: ACCOUNT }), Icon({ name: 'info' }), Spinner({})],
              }),
              Tooltip({ content: 'Drawn by the Moxel', children: Image({ src: PICTURE, width: 80, height: 40 }) }),
            ],
          }),
          Card({ title: 'Sampler', description: 'A card', value: '1', extra: 'one' }),
          Copyable({ value: 'Copy me' }),
          Copyable({ value: 'Shown only when asked for', sensitive: true }),
          Skeleton({ width: 120 }),
          CollapsibleSection({
            label: 'More',
            children: Link({ href: 'https://vornel.example', children: 'The wallet' }),
          }),
          Form({
            name: 'choices',
            children: [
              Checkbox({ name: 'agree', label: 'I agree' }),
              Dropdown({
                name: 'speed',
                children: [Option({ value: 'slow', children: 'Slow' }), Option({ value: 'fast', children: 'Fast' })],
              }),
              RadioGroup({
                name: 'side',
                children: [Radio({ value: 'left', children: 'Left' }), Radio({ value: 'right', children: 'Right' })],
              }),
              Selector({
                name: 'plan',
                title: 'Choose a plan',
                children: [
                  SelectorOption({ value: 'small', children: Card({ title: 'Small', value: '1' }) }),
                  SelectorOption({ value: 'large', children: Card({ title: 'Large', value: '9' }) }),
                ],
              }),
              AccountSelector({ name: 'account' }),
              AddressInput({ name: 'recipient', chainId: 'eip155:1', placeholder: 'To' }),
              DateTimePicker({ name: 'when', type: 'datetime', disablePast: true }),
            ],
          }),
        ],
      }),
      Footer({ children: Button({ name: 'close', children: 'Done' }) }),
    ],
  });
