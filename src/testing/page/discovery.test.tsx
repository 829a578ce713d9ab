import { createContext, useState } from "react";
import { beforeEach, describe, expect, it } from "vitest";
import { render } from "vitest-browser-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { createContainer } from "#core/container/container.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { Div } from "#ui/elements/elements.ts";
import { getApplicationFakeForComponent } from "../application-fakes.ts";
import {
  getInjectableComponentMock,
  getInjectableComponentMockContextValue,
  getInjectableComponentMockProps,
  queryInjectableComponentMockProps,
} from "./component-substitute.tsx";
import { type Discover, discoverFor } from "./discovery.ts";
import { renderInWindow } from "./render-in-window.tsx";

const Clusters = () => {
  const [done, setDone] = useState<readonly string[]>([]);
  // Builds on the previous state rather than the rendered one, so entries added in quick
  // succession are not lost. The output joins them in order, which lets one text prove a whole
  // sequence of actions.
  const add = (what: string) => setDone((before) => [...before, what]);

  return (
    <ul data-clusters-test="all">
      {["a", "b"].map((id) => (
        <li key={id} data-cluster-test={id} data-state-test={`${id}-ready`}>
          <button
            type="button"
            data-open-test={id}
            onClick={() => add(`open ${id}`)}
            onDoubleClick={() => add(`open ${id} twice`)}
            onContextMenu={() => add(`menu of ${id}`)}
          >
            {id}
          </button>
        </li>
      ))}
      <input data-name-test="" onChange={({ target }) => add(target.value)} />
      <output data-done-test="">{done.join(", ")}</output>
    </ul>
  );
};

describe("discovery", () => {
  let discover: Discover;

  beforeEach(async () => {
    const rendered = await render(<Clusters />);
    discover = discoverFor(() => rendered);
  });

  it("finds elements below others, by name and value", () => {
    const cluster = discover.getSingleElement("cluster", "b");

    expect(cluster.getSingleElement("open").attributeValue).toBe("b");
    expect(cluster.getAttribute("state")).toBe("b-ready");
    // A single search also matches the element it starts from, whereas the search for all, on the
    // next line, looks only below it and finds nothing.
    expect(cluster.getSingleElement("cluster").discovered).toBe(cluster.discovered);
    expect(cluster.queryAllElements("cluster").discovered).toEqual([]);
    // A query for a missing value gives a result without an element instead of throwing.
    expect(discover.querySingleElement("cluster", "c").discovered).toBeUndefined();
    expect(discover.queryAllElements("cluster").getAttributes("state")).toEqual([
      "a-ready",
      "b-ready",
    ]);
  });

  it("tells what there is instead of what is missing", () => {
    // The message lists the values that the attribute does have, which are "a" and "b" here,
    // followed by the HTML.
    expect(() => discover.getSingleElement("cluster", "c")).toThrow(
      /with value "c".\n\nPresent values are:\n\n - "a"\n - "b"\n\nHTML is:\n\n<body/,
    );
    expect(() => discover.getSingleElement("pod", "c")).toThrow("NO VALUES FOUND");
    // Without a value both clusters match, and a single search refuses to pick one.
    expect(() => discover.getSingleElement("cluster")).toThrow(
      'Tried to discover single "[data-cluster-test]", but found multiple matches.',
    );
    // The query itself passes; the error comes only once something is done with the empty result.
    expect(() => discover.querySingleElement("pod").click()).toThrow(
      "Tried to click element that does not exist",
    );
    expect(() => discover.querySingleElement("pod").querySingleElement("x")).toThrow(
      "Tried to do nested discover using source that does not exist",
    );
    expect(() => discover.querySingleElement("pod").map(({ discovered }) => discovered)).toThrow(
      "Tried to discover an element with attribute data-pod-test but not found",
    );
    // A plain object is neither an element nor a rendered result. The source is looked at when
    // searching, hence the search inside the expectation.
    expect(() => discoverFor(() => ({}) as Element).querySingleElement("pod")).toThrow(
      "Unknown discovery source",
    );
  });

  it("acts as a user", async () => {
    const open = discover.getSingleElement("open", "a");
    const name = discover.getSingleElement("name");

    await open.click();
    await open.rightClick();
    await name.type("x");
    // Pasting adds to what was typed. The input reports its whole value on each change, so the
    // record gets "x" and then "xyz".
    await name.paste("yz");

    expect(discover.getSingleElement("done").discovered.textContent).toBe(
      "open a, menu of a, x, xyz",
    );
    // An output element takes no focus by default, and the helper rejects instead of quietly doing
    // nothing.
    await expect(discover.getSingleElement("done").focus()).rejects.toThrow(
      "The following is not focusable:\n  <output",
    );
  });
});

/**
 * The button shows the bare value while the options show a longer text, so a test can tell value
 * and text apart. Choosing changes the size but leaves the menu open.
 */
const SizeSelect = () => {
  const [size, setSize] = useState("small");
  const [isOpen, setIsOpen] = useState(false);

  return (
    <>
      <button type="button" data-select-test="size" onClick={() => setIsOpen(!isOpen)}>
        {size}
      </button>
      {isOpen && (
        <div data-select-options-test="size">
          {["small", "large"].map((option) => (
            <button
              key={option}
              type="button"
              data-select-option-test={option}
              onClick={() => setSize(option)}
            >
              {`As ${option}`}
            </button>
          ))}
        </div>
      )}
    </>
  );
};

it("chooses from menus", async () => {
  // The feature registers nothing, since the component under test needs no injectables of its own.
  const { select, startApplication } = getApplicationFakeForComponent({
    feature: getFeature({ id: "sizes", register: () => {} }),
    render: () => <SizeSelect />,
  });
  await startApplication();
  // While the menu is closed its options are not rendered, so none are reported.
  expect(select.getMenuOptions("size")).toEqual({ isOpen: false });

  await select.openMenu("size");
  expect(select.getMenuOptions("size")).toEqual({
    isOpen: true,
    options: [
      { value: "small", text: "As small" },
      { value: "large", text: "As large" },
    ],
  });

  await select.selectOption("size", "large");
  // Read from the button, hence "large" and not the option's "As large".
  expect(select.getTextOfSelectedMenuItem("size")).toBe("large");
});

it("tells what a component was given that another stands in for", async () => {
  const ThemeContext = createContext("light");
  const Table = getInjectableComponent<{ pods: readonly string[] }>({
    id: "pod-table",
    Component: ({ pods }) => pods.join(),
  });
  const di = createContainer("test");
  di.register(Table);
  di.override(Table, () => getInjectableComponentMock(Table, Div, [ThemeContext as never]));
  const rendered = await renderInWindow(
    di,
    <ThemeContext value="dark">
      <Table pods={["web"]} />
    </ThemeContext>,
  );
  const discover = discoverFor(() => rendered);

  // The props are kept by element and written in a layout effect, so they can be read only after
  // rendering. `pods` is remembered although it is not passed on to the Div.
  expect(getInjectableComponentMockProps(Table, discover)).toEqual({ pods: ["web"] });
  expect(getInjectableComponentMockContextValue(Table, discover, ThemeContext)).toBe("dark");

  // With its element gone the query gives nothing, where the variant for a single element would
  // throw.
  await rendered.unmount();
  expect(queryInjectableComponentMockProps(Table, discover)).toBeUndefined();
});
