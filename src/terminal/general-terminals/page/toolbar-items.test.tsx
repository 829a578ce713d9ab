/*
 * Checks that two extensions with a terminal kind of the same name do not get each other's startup
 * or toolbar items, and that an item that throws gives way to a message while its neighbours still
 * show. Both extensions register their parts in one container, a terminal is opened through a
 * token scoped to the first, and the toolbar is then rendered with the kind id that this gave.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import {
  getTerminalInjectableBunch,
  getTerminalToolbarItemInjectable,
} from "#terminal/general-terminals/declaring/contracts.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import {
  getTerminalKind,
  openTerminalInjectionToken,
  presentTerminalInjectionToken,
  type TerminalToolbarItemProps,
} from "../contracts.ts";
import { TerminalToolbarItems } from "./toolbar-items.tsx";

const kind = getTerminalKind<[host: string]>()("top");

/** What an extension declares: a kind of the same name as those of others. */
const getExtension = (name: string) =>
  getInjectable({
    id: name,
    // The parts are registered while the extension itself is instantiated, which ties them to its
    // scope: kind `top` declared by `one` gets the id `one:top`.
    instantiate: (di) =>
      di.register(
        getTerminalInjectableBunch({
          kind,
          startup: { instantiate: () => () => (host) => ({ title: `${host} of ${name}` }) },
        }),
        getTerminalToolbarItemInjectable({
          id: name,
          kind,
          Component: ({ input: [host] }: TerminalToolbarItemProps<[host: string]>) => (
            <p>{`${host} of ${name}`}</p>
          ),
        }),
      ),
  });

const present = vi.fn(async () => {});

const someFeature = getFeature({
  id: "some",
  register: (di) => {
    di.register(
      getInjectable2({
        id: "present-terminal",
        injectionToken: presentTerminalInjectionToken,
        instantiate: () => () => present,
      }),
      getTerminalToolbarItemInjectable({
        id: "broken",
        orderNumber: 20,
        // Order 20 puts this between two working items, so the test sees that those on both sides
        // survive.
        Component: () => {
          throw new Error("This item is broken");
        },
      }),
      getTerminalToolbarItemInjectable({
        id: "first",
        orderNumber: 10,
        Component: ({ sessionId }) => <p>{sessionId}</p>,
      }),
    );
  },
  dependencies: [loggerFeature],
});

it("keeps apart the terminals of extensions, with what stands above them", async () => {
  // The broken item leads to errors on the console that are expected here, so they are silenced
  // until the test ends.
  const failures = vi.spyOn(console, "error").mockImplementation(() => {});
  onTestFinished(() => failures.mockRestore());
  const extensions = [getExtension("one"), getExtension("other")];
  const screen = await renderElements(null, someFeature);

  for (const extension of extensions) {
    screen.di.register(extension);
    // Registering does not run `instantiate` yet; without this the kind and the item of the
    // extension would not be there.
    screen.di.inject(extension);
  }

  await screen.di.inject(openTerminalInjectionToken.for(kind).for(["one"]))("build-server");
  expect(present).toHaveBeenCalledExactlyOnceWith({
    kindId: "one:top",
    input: ["build-server"],
    startup: { title: "build-server of one" },
  });

  await screen.rerender(
    <TerminalToolbarItems sessionId="session" kindId="one:top" input={["build-server"]} />,
  );
  // Order 10 comes first, 20 next, and the item of the kind, which has no number, last. That
  // `build-server of other` is absent shows the separation; `span` is there to catch the message
  // of the error boundary.
  await expect
    .poll(() =>
      Array.from(screen.container.querySelectorAll("p, span"), ({ textContent }) => textContent),
    )
    .toEqual(["session", "A toolbar item could not be shown.", "build-server of one"]);
});
