import { NavigationContext } from '@react-navigation/native';
import { QueryClientProvider } from '@tanstack/react-query';
import { createElement } from 'react';
import { createRoot } from 'react-dom/client';
import { Provider } from 'react-redux';
import { reactQueryService } from '~/core/ReactQueryService';
import type { AppStore } from '~/store/types';

/** Runs a hook on Node as in a focused or covered screen. `read` returns its latest result. */
export function runHook<Value>(
  useValue: () => Value,
  store: AppStore,
  { isFocused = true } = {},
): { read(): Value; stop(): void } {
  let latest: { value: Value } | undefined;
  const reader = createElement(Reader<Value>, {
    useValue,
    onValue: (value) => {
      latest = { value };
    },
  });
  const navigation = { isFocused: () => isFocused, addListener: () => () => {}, navigate: () => {} };
  const root = createRoot(createContainer());
  const client = { client: reactQueryService.queryClient };
  root.render(
    createElement(
      Provider,
      { store } as never,
      createElement(
        QueryClientProvider,
        client,
        createElement(NavigationContext.Provider, { value: navigation as never }, reader),
      ),
    ),
  );
  return {
    read() {
      if (!latest) throw new Error('Nothing has been read yet');
      return latest.value;
    },
    stop: () => root.unmount(),
  };
}

function Reader<Value>({ useValue, onValue }: { useValue: () => Value; onValue(value: Value): void }) {
  onValue(useValue());
  return null;
}

/** The parts of the DOM that React needs to run without rendering. */
function createContainer(): HTMLElement {
  const view = { HTMLIFrameElement: class {} };
  Object.assign(globalThis, { window: Object.assign(globalThis, view) });
  const node = { addEventListener: () => {}, removeEventListener: () => {}, nodeName: 'DIV', tagName: 'DIV' };
  const ownerDocument = { ...node, nodeType: 9, defaultView: view, activeElement: null, body: null };
  return { ...node, nodeType: 1, ownerDocument, namespaceURI: 'http://www.w3.org/1999/xhtml' } as never;
}
