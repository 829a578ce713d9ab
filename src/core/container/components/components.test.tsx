/*
 * Renders components in a browser with a container supplied through context, and checks the text
 * they show. The cases cover waiting for asynchronous instances, replacing a component in the
 * container, computing props from injected functions, and two uses that must be refused with an
 * error.
 */
import { type ReactNode, Suspense } from "react";
import { expect, it } from "vitest";
import { render } from "vitest-browser-react";
import { createContainer } from "../container.ts";
import { getInjectable, getInjectable2, lifecycleEnum, make } from "../injectable.ts";
import { getInjectableComponent } from "./injectable-component.tsx";
import {
  getInjectionTokenComponent,
  getInjectionTokenComponent2,
} from "./injection-token-component.tsx";
import { DiContextProvider, useInject } from "./use-inject.ts";
import { withInjectables } from "./with-injectables.tsx";

const renderWith = (di: ReturnType<typeof createContainer>, content: ReactNode) =>
  render(<DiContextProvider value={di}>{content}</DiContextProvider>);

it("shows a placeholder until an asynchronous instance is there", async () => {
  const di = createContainer("test");
  // The test holds the promise open itself, so the placeholder is certain to be on screen before
  // the name resolves.
  const name = Promise.withResolvers<string>();
  const nameInjectable = make("name", () => name.promise);
  const Greeting = getInjectableComponent<{ word: string }>({
    id: "greeting",
    Component: ({ word }) => `${word} ${useInject(nameInjectable)}`,
    PlaceholderComponent: ({ word }) => `${word} …`,
  });
  di.register(nameInjectable, Greeting);

  const screen = await renderWith(di, <Greeting word="Hello" />);
  await expect.element(screen.container).toHaveTextContent("Hello …");

  name.resolve("Ada");
  await expect.element(screen.container).toHaveTextContent("Hello Ada");
});

it("shows what the container gives for a component, or for a token", async () => {
  const di = createContainer("test");
  const Panel = getInjectionTokenComponent<{ title: string }>({ id: "panel" });
  const Plain = getInjectableComponent<{ title: string }>({
    id: "plain",
    injectionToken: Panel.for("left"),
    Component: ({ title }) => `plain ${title}`,
  });
  di.register(Plain);
  // The override is made on the injectable, while the test renders the token's component. Seeing
  // `other a` shows that the token leads to whatever the container now gives for `Plain`.
  di.override(
    Plain,
    () =>
      ({ title }) =>
        `other ${title}`,
  );

  // Asking again with the same specifier has to lead to the token that `Plain` was registered
  // with.
  const Left = Panel.for("left");
  const screen = await renderWith(di, <Left title="a" />);

  await expect.element(screen.container).toHaveTextContent("other a");
  expect([Left.id, Left.displayName]).toEqual(["left", "InjectionTokenComponent(left)"]);
});

it("computes props from the container, also asynchronously", async () => {
  const di = createContainer("test");
  // The function is a ready instance, but each call gives a promise, so it is `getProps` that
  // makes the label wait.
  const upperCase = make("upper-case", () => async (text: string) => text.toUpperCase());
  di.register(upperCase);
  const Label = withInjectables(({ text }: { text: string }) => text, {
    getPlaceholder: () => "…",
    getProps: async (view, { name }: { name: string }) => ({
      text: await view.inject(upperCase)(name),
    }),
  });

  const screen = await renderWith(di, <Label name="a" />);
  await expect.element(screen.container).toHaveTextContent("A");

  // The container stays the same and only the prop changes, so the props have to be computed anew
  // for `b`.
  await screen.rerender(
    <DiContextProvider value={di}>
      <Label name="b" />
    </DiContextProvider>,
  );
  await expect.element(screen.container).toHaveTextContent("B");
});

it.each([
  getInjectable({
    id: "transient",
    lifecycle: lifecycleEnum.transient,
    // A transient gives a new promise for each injection. A render that is tried again after
    // suspending would meet yet another pending one, so it has to fail with an error instead. Both
    // forms of injectable are checked.
    instantiate: async () => "never",
  }),
  getInjectable2({ id: "transient", transient: true, instantiate: () => async () => "never" }),
])("refuses what could never be shown", async (transient) => {
  const di = createContainer("test");
  di.register(transient);
  const Never = () => useInject(transient);

  await expect(
    renderWith(
      di,
      <Suspense>
        <Never />
      </Suspense>,
    ),
  ).rejects.toThrow(
    'Tried to useInject, but the injectable "transient" was an async transient, which is not supported until',
  );
});

it("refuses a second argument for a component of the second form", () => {
  // The cast lets the call through the type checker, since the check under test happens at run
  // time.
  const create = getInjectionTokenComponent2 as (...parameters: unknown[]) => unknown;
  expect(() => create({ id: "table" }, 2)).toThrow(
    'Tried to create injection token component "table" with 2 arguments; getInjectionTokenComponent2 takes exactly one (options).',
  );
});
