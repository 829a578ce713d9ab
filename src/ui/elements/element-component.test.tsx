/*
 * Renders element components in a real browser and checks what their props turn into: classes,
 * styles, references, wrappers and further renderings. Most tests go through `renderOne`, then
 * give the same place in the page other props, since an element keeps state from one rendering to
 * the next. References, handlers and wrappers report to the shared mock `log`, and `getLog`
 * empties it as it reads, so an expectation sees only what happened since the previous reading.
 * Components with plugins of their own are built inside the tests that need a special plugin.
 */
import { getObserverTree, observable, runInAction } from "mobx";
import { type ReactNode, useLayoutEffect, useState } from "react";
import { beforeEach, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { render } from "vitest-browser-react";
import { getElementComponent } from "./element-component.tsx";
import { Button, Div, Input } from "./elements.ts";
import { getPlugin, getWrapper, type WrapperProps } from "./plugin.ts";

const log = vi.fn<(...told: readonly unknown[]) => void>();
/**
 * Taking the calls out with `splice(0)` is what makes each reading start afresh. `join` turns
 * undefined into nothing, so a reference that is called with null shows up as its name and a
 * space: `log("b", undefined)` reads "b ".
 */
const getLog = () => log.mock.calls.splice(0).map((told) => told.join(" "));

// Some tests hand `log` to elements without reading it afterwards, and their calls must not reach
// the next test.
beforeEach(() => log.mockReset());

/** The one element in the page, and what React has made of its props. */
const renderOne = async (content: ReactNode) => {
  const { container, ...screen } = await render(content);
  // Looked up at each call, because another rendering may have put a different element there.
  const getElement = () => container.firstElementChild as HTMLElement;

  return { ...screen, getElement };
};

it("joins classes and styles: those of plugins, then what the caller wants, the plain props last", async () => {
  const { getElement } = await renderOne(
    <Div
      className="a b"
      $className={["b", { c: true, d: 0 }, [["a", undefined, "e"]]]}
      $flexChild={2}
      $style={{ color: "blue", flexGrow: 1, "--row-height": "24px" }}
      style={{ color: "red" }}
    />,
  );

  // `a` and `b` are given twice and appear once, `d` is left out because 0 is falsy, and undefined
  // inside the nested list adds nothing. The generated end of the class name may be any five
  // characters.
  expect(getElement().className).toMatch(
    /^a b c e flex-child-module__flex-child--shrinkable___.{5}$/,
  );
  // Both `$style` and `style` set the colour, and the red of `style` wins over the blue.
  expect(getElement().style.cssText).toBe("color: red; flex-grow: 2; --row-height: 24px;");
});

it("leaves out what is not given", async () => {
  const { getElement } = await renderOne(
    <Div
      id={undefined}
      title="Pods"
      $className={{ a: false }}
      $padding={false}
      // @ts-expect-error Extensions need not be written in TypeScript.
      $flex=""
      $tooltip={undefined}
    />,
  );

  // The whole markup is compared, so that an empty `class` or `style` attribute would fail the
  // test too.
  expect(getElement().outerHTML).toBe('<div title="Pods"></div>');
});

it("follows its props, also where only a part of one is another", async () => {
  // One record for several renderings, so that both cases come up: the very same record again, and
  // another one with equal entries.
  const flex = { direction: "vertical" } as const;
  const screen = await renderOne(<Div $flex={flex} />);
  // Cuts a generated class name down to its readable middle, without the module in front and the
  // five characters behind.
  const getClasses = () =>
    [...screen.getElement().classList].map((name) => name.replace(/^.*-module__|___.{5}$/g, ""));

  // The order of the steps matters. `wrap` is added to an otherwise equal record and then taken
  // away again, which a comparison that looks at the names of only one of the two records would
  // miss in one direction.
  for (const [content, classes] of [
    [<Div $flex={{ direction: "horizontal" }} />, ["flex", "flex__direction--horizontal"]],
    [<Div $flex={flex} />, ["flex", "flex__direction--vertical"]],
    [<Div $flex={{ ...flex, wrap: true }} />, ["flex", "flex__direction--vertical", "flex__wrap"]],
    [<Div $flex={flex} />, ["flex", "flex__direction--vertical"]],
    [<Div $flex={flex} $hidden />, ["flex", "flex__direction--vertical", "hidden"]],
    [<Div $hidden />, ["hidden"]],
  ] as const) {
    // Renders into the same place, so the element still has whatever it kept from the step before.
    await screen.rerender(content);
    expect(getClasses()).toEqual(classes);
  }
});

// The last case has both props, and there `$enabled` decides: the button stays enabled although
// `$disabled` is true.
it.each([
  [{ $disabled: true }, true],
  [{ $enabled: false }, true],
  [{ $enabled: true, $disabled: true }, false],
])("is with %j disabled: %s", async (props, isDisabled) => {
  const { getElement } = await renderOne(<Button {...props} />);

  expect((getElement() as HTMLButtonElement).disabled).toBe(isDisabled);
});

it("hands the element to each reference once, and to new ones at once", async () => {
  const getRef = (name: string) => (element: HTMLElement | null) => log(name, element?.id);
  const [a, b, c] = [getRef("a"), getRef("b"), getRef("c")];
  // A reference that returns a function gets that function called at the end, instead of being
  // called with null.
  const withCleanUp = () => () => log("clean up");
  const holder = { current: null };

  const screen = await renderOne(
    <Div id="x" ref={a} $ref={[b, [withCleanUp, undefined], b, holder]} />,
  );
  // `b` is in the list twice but is called once. `withCleanUp` logs nothing when it gets the
  // element, only when it is cleaned up.
  expect(getLog()).toEqual(["a x", "b x"]);
  expect(holder.current).toBe(screen.getElement());

  await screen.rerender(<Div id="x" ref={a} $ref={[c, withCleanUp]} />);
  // Only the difference counts: `b` is let go and `c` gets the element, while `a` and
  // `withCleanUp` are in both renderings and hear nothing.
  expect(getLog()).toEqual(["b ", "c x"]);
  expect(holder.current).toBeNull();

  await screen.unmount();
  // They are let go in the order in which they got the element, so `c` comes last although it
  // stands before `withCleanUp` in the second list.
  expect(getLog()).toEqual(["a ", "clean up", "c "]);
});

/**
 * Makes a plugin for one prop that puts a section around the element. The section bears the name
 * of the prop, so the markup shows the nesting and the log shows who was called.
 */
const getWrapperPlugin = <Name extends `$${string}`>(name: Name) => {
  const LoggingWrapper = ({ contributeProps, contributeRef, children }: WrapperProps) => {
    const [clicks, setClicks] = useState(0);
    // Kept in state to stay the same function. A new one at each rendering would count as another
    // reference, and would be logged again.
    const [ref] = useState(() => (element: HTMLElement | null) => log(name, "ref", element?.id));
    // Contributions have to be made during rendering, as they are accepted only until the element
    // inside has rendered.
    contributeRef(ref);
    contributeProps({
      title: name,
      onClick: () => {
        log(name, "click");
        // Makes the wrapper render again without the element, which is when its contributions must
        // not be added a second time.
        setClicks(clicks + 1);
      },
    });

    return <section className={name}>{children}</section>;
  };

  return getPlugin({
    props: [name],
    getChanges: (_: { readonly [Prop in Name]?: true }) => ({
      wrapper: getWrapper(LoggingWrapper, {}),
    }),
  });
};

/**
 * `$inner` comes first in the list and so ends up next to the button. Each later plugin wraps what
 * the earlier ones have made.
 */
const Wrapped = getElementComponent("button", [
  getWrapperPlugin("$inner"),
  getWrapperPlugin("$outer"),
]);

it("puts wrappers around the element, which add to its props and references from the outermost in", async () => {
  const screen = await renderOne(
    <Wrapped id="x" $outer $inner ref={() => log("own ref")} onClick={() => log("own click")}>
      Text
    </Wrapped>,
  );

  // Both wrappers contribute a title. The outer one renders first, so the inner one comes later
  // and its title stays.
  expect(screen.getElement().outerHTML).toBe(
    '<section class="$outer"><section class="$inner"><button id="x" title="$inner">Text</button></section></section>',
  );
  expect(getLog()).toEqual(["own ref", "$outer ref x", "$inner ref x"]);

  // The wrappers render again by themselves between the clicks.
  await userEvent.click(screen.getByText("Text"));
  await userEvent.click(screen.getByText("Text"));
  // The second click tells the same three things as the first. Handlers that piled up as the
  // wrappers rendered again would make it longer.
  expect(getLog()).toEqual([
    ...["own click", "$outer click", "$inner click"],
    ...["own click", "$outer click", "$inner click"],
  ]);

  // Without `id`, `onClick` and content this time: nothing of the earlier rendering may remain
  // among the contributions.
  await screen.rerender(<Wrapped $outer $inner />);
  expect(screen.getElement().querySelector("button")?.outerHTML).toBe(
    '<button title="$inner"></button>',
  );
});

it("keeps its place in the page while plugins and references come and go", async () => {
  const screen = await renderOne(
    <Button $ref={() => log("ref")} $onClick={log} $onOutsideClick={log} />,
  );
  const element = screen.getElement();

  await screen.rerender(<Button $padding="m" $onOutsideClick={false} />);

  // Compares the node itself and not its markup. A new node would have lost its focus, for
  // instance.
  expect(screen.getElement()).toBe(element);
});

it("takes no props of plugins that it doesn't have", async () => {
  // @ts-expect-error Only clickable elements have handlers like this.
  const screen = await renderOne(<Div $onClick={log} />);
  // The unknown prop is dropped instead of becoming an attribute.
  expect(screen.getElement().outerHTML).toBe("<div></div>");

  // @ts-expect-error An input has no room for further content.
  await screen.rerender(<Input $tooltip="Name" />);
  // @ts-expect-error It is a typing error.
  await screen.rerender(<Div $flex={{ direction: "vertial" }} />);
  // @ts-expect-error `$disabled` it is.
  await screen.rerender(<Button disabled />);
  // The `type` is from the defaults of `Button`, and the plain `disabled` has not reached the tag.
  expect(screen.getElement().outerHTML).toBe('<button type="button"></button>');
});

it("leaves a plugin out whose props an earlier one has taken away", async () => {
  // A mock, because what matters is that the plugin isn't asked at all, not what it would have
  // answered.
  const getLater = vi.fn((_: { readonly $later?: true }) => ({}));
  const Plain = getElementComponent("div", [
    getPlugin({
      props: ["$plain"],
      getChanges: (_: { readonly $plain?: true }) => ({ props: { $later: undefined } }),
    }),
    getPlugin({ props: ["$later"], getChanges: getLater }),
  ]);

  await renderOne(<Plain $plain $later />);
  // This depends on the order of the list: `$plain` is handled first and sets `$later` to
  // undefined, which counts as not given.
  expect(getLater).not.toHaveBeenCalled();
});

it("follows records that change in their place", async () => {
  // The element is given the very same records throughout, so only observing them can reveal the
  // change.
  const pod = observable({ classes: { chosen: false }, position: { left: 1 } });
  const { getElement } = await renderOne(
    <Div $className={pod.classes} $style={pod.position} $font={{ bold: true }} />,
  );

  // One action for both changes, so that they are seen together. Once the class is there, the
  // style can be checked without waiting.
  runInAction(() => {
    pod.classes.chosen = true;
    pod.position.left = 2;
  });

  await expect.poll(() => getElement().classList.contains("chosen")).toBe(true);
  expect(getElement().style.left).toBe("2px");
});

it("is rendered again when an observable value changes that a plugin read", async () => {
  // Lives outside the element, so the test can change it and can ask at the end who still observes
  // it.
  const size = observable.box(1);
  const Sized = getElementComponent("div", [
    getPlugin({
      props: ["$sized"],
      createState: () => size,
      getChanges: (_: { readonly $sized?: true }, state) => ({
        props: { title: `${state.get()}` },
      }),
    }),
  ]);
  const Growing = () => {
    // After the element was rendered, and before it is in the page.
    useLayoutEffect(() => runInAction(() => size.set(2)), []);

    return null;
  };
  const screen = await renderOne(
    <Sized $sized>
      <Growing />
    </Sized>,
  );
  // The first rendering read 1, and the change to 2 came before the element was in the page. It
  // must not get lost in between.
  await expect.poll(() => screen.getElement().title).toBe("2");

  runInAction(() => size.set(3));
  await expect.poll(() => screen.getElement().title).toBe("3");

  await screen.unmount();
  // An observer that stayed behind would keep the removed element in memory for as long as the
  // value exists.
  expect(getObserverTree(size).observers).toBeUndefined();
});
