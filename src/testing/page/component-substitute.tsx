import {
  type ComponentType,
  type Context,
  createElement,
  type ReactNode,
  use,
  useLayoutEffect,
  useRef,
} from "react";
import { Div } from "#ui/elements/elements.ts";
import type { Discover } from "./discovery.ts";

type Named = { readonly id: string };

type Received = {
  readonly props: object;
  readonly contexts: ReadonlyMap<unknown, unknown>;
};

const receivedByElement = new WeakMap<Element, Received>();

/**
 * Stands in for an injectable component, and remembers what it is given:
 *
 *     di.override(PodTable, () => getInjectableComponentMock(PodTable));
 *     …
 *     expect(getInjectableComponentMockProps(PodTable, discover)).toEqual({ pods });
 */
export const getInjectableComponentMock =
  <Props extends object>(
    { id }: Named & ComponentType<Props>,
    component: ComponentType<never> = Div,
    contexts: readonly Context<never>[] = [],
  ): ComponentType<Props> =>
  (props: Props & { readonly children?: ReactNode }) => {
    const element = useRef<Element>(null);
    const received = {
      props,
      contexts: new Map(contexts.map((context) => [context, use(context)])),
    };

    useLayoutEffect(() => {
      if (element.current) {
        receivedByElement.set(element.current, received);
      }
    });

    return createElement(
      component as ComponentType<object>,
      {
        ...Object.fromEntries(Object.entries(props).filter(([name]) => isPassedOn(name))),
        "data-injectable-component-mock-test": id,
        ref: element,
      } as object,
    );
  };

const isPassedOn = (name: string) =>
  name === "children" || name.startsWith("data-") || name.startsWith("$");

const getReceived = (element: Element | undefined) => element && receivedByElement.get(element);

/** The props that the one stand-in for a component was given last. */
export const getInjectableComponentMockProps = <Props extends object>(
  { id }: Named & ComponentType<Props>,
  discover: Discover,
): Props =>
  getReceived(discover.getSingleElement("injectable-component-mock", id).discovered)
    ?.props as Props;

/** The same, or nothing where the component isn't shown. */
export const queryInjectableComponentMockProps = <Props extends object>(
  { id }: Named & ComponentType<Props>,
  discover: Discover,
): Props | undefined =>
  getReceived(discover.querySingleElement("injectable-component-mock", id).discovered)?.props as
    | Props
    | undefined;

/** The value that a context gave to the stand-in, for one of the contexts that it was made with. */
export const getInjectableComponentMockContextValue = <Value,>(
  { id }: Named,
  discover: Discover,
  context: Context<Value>,
): Value => {
  const { discovered } = discover.getSingleElement("injectable-component-mock", id);
  const contexts = getReceived(discovered)?.contexts;

  if (!contexts?.has(context)) {
    throw new Error(
      `Tried to discover the contexts available at mocked component ${id} but was missing the provided context`,
    );
  }

  return contexts.get(context) as Value;
};
