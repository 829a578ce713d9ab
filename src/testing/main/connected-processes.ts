import { homedir } from "node:os";
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { desktopInjectionToken } from "#core/desktop-shell/main/contracts.ts";
// biome-ignore lint/plugin: the two processes meet here
import * as windowShell from "#core/desktop-shell/window/contracts.ts";
import { messagingFeatureForMain } from "#core/messaging/main/feature.ts";
// biome-ignore lint/plugin: the two processes meet here
import { messagingFeatureForRenderer } from "#core/messaging/window/feature.ts";
import { type PlatformFacts, platformFactsInjectionToken } from "#core/platform/contracts.ts";
import { createPeer, type Peer, type PeerTransport } from "#desktop/connection/peer.ts";
import { createServices } from "#desktop/connection/services.ts";
import { substitute } from "../overrides.ts";

const facts = {
  platform: process.platform,
  nodeEnv: "test",
  workingFolder: process.cwd(),
  homeFolder: homedir(),
} as PlatformFacts;

/**
 * Containers of main and of a window, with these features, that are connected as they are in the
 * application. Only synchronous requests can't be made here. `closePage` ends the window.
 */
export const connectProcesses = async (features: {
  readonly main: readonly Feature[];
  readonly window: readonly Feature[];
}): Promise<{
  readonly main: Container;
  readonly window: Container;
  readonly closePage: () => void;
}> => {
  const main = createContainer("main");
  const window = createContainer("window");
  const services = createServices<string>();
  const pageServices = createServices<Peer>();

  const page: Peer & PeerTransport = createPeer({
    services,
    sender: () => "window",
    transmit: (bytes) => setImmediate(() => mainProcess.receive(bytes)),
  });
  const mainProcess: Peer & PeerTransport = createPeer({
    services: pageServices,
    sender: () => mainProcess,
    transmit: (bytes) => setImmediate(() => page.receive(bytes)),
  });

  main.permitSideEffects();
  window.permitSideEffects();
  registerFeature(main, messagingFeatureForMain, ...features.main);
  registerFeature(window, messagingFeatureForRenderer, ...features.window);
  substitute(main, desktopInjectionToken, {
    services,
    windows: { all: () => [{ page }] },
  } as never);
  substitute(main, platformFactsInjectionToken, facts);
  substitute(window, platformFactsInjectionToken, facts);
  substitute(window, windowShell.mainProcessInjectionToken, {
    ...mainProcess,
    requestSynchronously: (name) => {
      throw new Error(`"${name}" can't be requested synchronously here`);
    },
  });
  substitute(window, windowShell.pageServicesInjectionToken, pageServices);

  await main.inject(startApplicationInjectionToken)();
  await window.inject(startApplicationInjectionToken)();

  return {
    main,
    window,
    closePage: () => {
      page.end();
      mainProcess.end();
    },
  };
};
