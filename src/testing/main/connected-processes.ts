import { homedir } from "node:os";
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
// biome-ignore lint/plugin: the two processes meet here
import * as windowShell from "#core/desktop-access/page/contracts.ts";
import { messagingFeatureForMain } from "#core/messaging/main/feature.ts";
// biome-ignore lint/plugin: the two processes meet here
import { messagingFeatureForRenderer } from "#core/messaging/page/feature.ts";
import { type PlatformFacts, platformFactsInjectionToken } from "#core/platform/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { createPeer, type Peer, type PeerTransport } from "#desktop/connection/peer.ts";
import { createServices } from "#desktop/connection/services.ts";
import { substitute } from "../overrides.ts";

const facts = {
  platform: process.platform,
  architecture: process.arch,
  applicationVersion: "1.0.0",
  nodeEnv: "test",
  workingFolder: process.cwd(),
  homeFolder: homedir(),
} as PlatformFacts;

type Options = {
  /** Called with the container of each process before it starts. */
  readonly prepare?: (di: Container) => void;
  /** Delivers what one process sends another, in that order. At once would be too early. */
  readonly deliver?: (connection: object, arrive: () => void) => void;
};

const startContainer = async (
  id: string,
  features: readonly Feature[],
  prepare: (di: Container) => void,
) => {
  const di = createContainer(id);
  di.permitSideEffects();
  registerFeature(di, ...features);
  substitute(di, platformFactsInjectionToken, facts);
  prepare(di);
  await di.inject(startApplicationInjectionToken)();

  return di;
};

/**
 * Starts main with these features, and gives what opens windows. All are containers in one process, and
 * connected as they are in the application. Only synchronous requests can't be made here.
 */
export const startMainWithWindows = async (
  mainFeatures: readonly Feature[],
  { prepare = noop, deliver = (_connection, arrive) => setImmediate(arrive) }: Options = {},
) => {
  const services = createServices<unknown>();
  const shownWindows: { readonly page: Peer }[] = [];

  const main = await startContainer("main", [messagingFeatureForMain, ...mainFeatures], (di) => {
    substitute(di, desktopInjectionToken, {
      services,
      windows: { all: () => shownWindows, on: () => noop },
      serveFurther: noop,
    } as never);
    prepare(di);
  });

  const openWindow = async (windowFeatures: readonly Feature[]) => {
    const pageServices = createServices<Peer>();
    const page: Peer & PeerTransport = createPeer({
      services,
      sender: () => shownWindow,
      transmit: (bytes) => deliver(page, () => mainProcess.receive(bytes)),
    });
    const mainProcess: Peer & PeerTransport = createPeer({
      services: pageServices,
      sender: () => mainProcess,
      transmit: (bytes) => deliver(mainProcess, () => page.receive(bytes)),
    });
    const shownWindow = { page, on: () => noop, layout: () => ({ isFocused: true }) };
    shownWindows.push(shownWindow);

    const window = await startContainer(
      "window",
      [messagingFeatureForRenderer, ...windowFeatures],
      (di) => {
        substitute(di, windowShell.pageServicesInjectionToken, pageServices);
        substitute(di, windowShell.mainProcessInjectionToken, {
          ...mainProcess,
          requestSynchronously: (name) => {
            throw new Error(`"${name}" can't be requested synchronously here`);
          },
        });
        prepare(di);
      },
    );

    return {
      window,
      /** Ends the page as a reload or a crash does. */
      closePage: () => {
        shownWindows.splice(shownWindows.indexOf(shownWindow), 1);
        page.end();
        mainProcess.end();
      },
    };
  };

  return { main, openWindow };
};

/** Main and one window with these features, as `startMainWithWindows` connects them. */
export const connectProcesses = async ({
  main: mainFeatures,
  window: windowFeatures,
  ...options
}: Options & {
  readonly main: readonly Feature[];
  readonly window: readonly Feature[];
}) => {
  const { main, openWindow } = await startMainWithWindows(mainFeatures, options);

  return { main, ...(await openWindow(windowFeatures)) };
};
