import type { Clock } from './Clock';

type Props = Record<string, unknown>;
/** React's own record of a component, of which the native side holds a handle. */
type Fiber = { stateNode: { canonical: { currentProps: Props } } };
type SendEvent = (target: Fiber, name: string, event: object) => void;
type View = { type: string; props: Props; fiber: Fiber; children: View[] };

export const WINDOW = { width: 412, height: 915, scale: 1, fontScale: 1 };
export const WINDOW_METRICS = {
  insets: { top: 0, left: 0, right: 0, bottom: 0 },
  frame: { x: 0, y: 0, width: WINDOW.width, height: WINDOW.height },
};

/** What is drawn, as a tree without any layout. */
export class Views {
  /** The native half of React's renderer. */
  readonly manager: object;
  #roots: View[] = [];
  #sendEvent: SendEvent | undefined;

  constructor(clock: Clock, onDraw: () => void) {
    let sendEvent: SendEvent;
    const copy = (view: View, children: View[], props?: Props) => ({
      ...view,
      props: { ...view.props, ...props },
      children,
    });
    this.manager = {
      createNode(_tag: number, type: string, _root: number, props: Props | null, fiber: Fiber): View {
        // Its children are drawn only once it knows the insets of the screen.
        if (type === 'RNCSafeAreaProvider') clock.later(() => sendEvent(fiber, 'topInsetsChange', WINDOW_METRICS));
        return { type, props: props ?? {}, fiber, children: [] };
      },
      cloneNodeWithNewChildren: (view: View) => copy(view, []),
      cloneNodeWithNewProps: (view: View, props: Props) => copy(view, [...view.children], props),
      cloneNodeWithNewChildrenAndProps: (view: View, props: Props) => copy(view, [], props),
      createChildSet: () => [],
      appendChild: (parent: View, child: View) => parent.children.push(child),
      appendChildToSet: (set: View[], child: View) => set.push(child),
      completeRoot: (_root: number, set: View[]) => {
        this.#roots = set;
        onDraw();
      },
      registerEventHandler: (handler: SendEvent) => {
        sendEvent = handler;
        this.#sendEvent = handler;
      },
      unstable_getCurrentEventPriority: () => 1,
      unstable_DefaultEventPriority: 1,
      unstable_DiscreteEventPriority: 2,
      measure() {},
      measureLayout() {},
      measureInWindow() {},
      setIsJSResponder() {},
      dispatchCommand() {},
      setNativeProps() {},
      findShadowNodeByTag_DEPRECATED() {},
    };
  }

  has(testID: string): boolean {
    return this.#all().some(({ props }) => props.testID === testID);
  }

  words(): string {
    return this.#all()
      .flatMap(({ type, props }) => (type === 'RCTRawText' ? [props.text] : []))
      .join(' | ');
  }

  /** Clicks as a screen reader does, without a touch. */
  press(testID: string): void {
    this.#send(testID, 'topClick', {});
  }

  type(testID: string, text: string): void {
    this.#send(testID, 'topChange', { text, eventCount: 1 });
  }

  #send(testID: string, event: 'topClick' | 'topChange', values: object): void {
    const view = this.#all().find(({ props }) => props.testID === testID);
    const handlerName = event.replace('top', 'on');
    if (typeof view?.fiber.stateNode.canonical.currentProps[handlerName] !== 'function')
      throw new Error(`"${testID}" is not drawn, or has no ${handlerName}`);
    this.#sendEvent?.(view.fiber, event, values);
  }

  #all(views = this.#roots): View[] {
    return views.flatMap((view) => [view, ...this.#all(view.children)]);
  }
}
