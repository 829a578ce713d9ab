import { homedir } from "node:os";
import { setImmediate } from "node:timers/promises";
import {
  closeApplicationInjectionToken,
  startApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-shell/main/contracts.ts";
// biome-ignore lint/plugin: the processes meet here
import * as windowShell from "#core/desktop-shell/window/contracts.ts";
import { loggerTransportInjectionToken } from "#core/logging/contracts.ts";
import { messagingFeatureForMain } from "#core/messaging/main/feature.ts";
// biome-ignore lint/plugin: the processes meet here
import { messagingFeatureForRenderer } from "#core/messaging/window/feature.ts";
import { type PlatformFacts, platformFactsInjectionToken } from "#core/platform/contracts.ts";
import { createPeer, type Peer, type PeerTransport } from "#desktop/connection/peer.ts";
import { createServices } from "#desktop/connection/services.ts";
// biome-ignore lint/plugin: the processes meet here
import { fsWindowFeature } from "#storage/file-system/window/feature.ts";
import { substitute } from "#testing/overrides.ts";
// biome-ignore lint/plugin: the processes meet here
import { persistedStateForRendererFeature } from "../window/feature.ts";
import { persistedStateForMainFeature } from "./feature.ts";
import { onExitOfProcessInjectable } from "./write-values.ts";

type Link = (() => void)[];

const startContainer = async (
  id: string,
  userData: string,
  logged: string[],
  features: readonly Feature[],
  prepare: (di: Container) => void,
) => {
  const di = createContainer(id);
  di.permitSideEffects();
  registerFeature(di, ...features);
  substitute(di, platformFactsInjectionToken, {
    platform: process.platform,
    nodeEnv: "test",
    workingFolder: process.cwd(),
    homeFolder: homedir(),
  } as PlatformFacts);
  substitute(di, directoryForUserDataInjectionToken, Promise.resolve(userData));
  di.register(
    getInjectable({
      id: "record-log",
      injectionToken: loggerTransportInjectionToken,
      instantiate: () => ({ level: "warn" as const, log: ({ message }) => logged.push(message) }),
    }),
  );
  prepare(di);
  await di.inject(startApplicationInjectionToken)();

  return di;
};

/**
 * Main and windows in one process, joined by their true protocol. `random` (from 0 to 1) decides which of
 * the connections is next to deliver something; each by itself keeps the order.
 */
export const startProcesses = async ({
  userData,
  features = [],
  windowFeatures = [],
  random = () => 0,
  hasOwnProcess = false,
}: {
  readonly userData: string;
  /** For all processes. */
  readonly features?: readonly Feature[];
  readonly windowFeatures?: readonly Feature[];
  readonly random?: () => number;
  readonly hasOwnProcess?: boolean;
}) => {
  const links: Link[] = [];
  const pages: { readonly page: Peer }[] = [];
  const services = createServices<unknown>();
  const logged: string[] = [];
  let isDelivering = false;

  const deliver = async () => {
    isDelivering = true;

    for (let waiting = links; waiting.length > 0; ) {
      await setImmediate();
      waiting = links.filter((link) => link.length > 0);
      waiting[Math.floor(random() * waiting.length)]?.shift()?.();
    }

    isDelivering = false;
  };

  const createLink = (getReceiver: () => PeerTransport) => {
    const link: Link = [];
    links.push(link);

    return (bytes: Uint8Array) => {
      link.push(() => getReceiver().receive(bytes));

      if (!isDelivering) {
        void deliver();
      }
    };
  };

  const main = await startContainer(
    "main",
    userData,
    logged,
    [messagingFeatureForMain, persistedStateForMainFeature, ...features],
    (di) => {
      substitute(di, desktopInjectionToken, { services, windows: { all: () => pages } } as never);

      if (!hasOwnProcess) {
        substitute(di, onExitOfProcessInjectable, () => {});
      }
    },
  );

  /** Resolves once nothing is under way between the processes. */
  const settle = async () => {
    do {
      await setImmediate();
    } while (isDelivering);
  };

  return {
    main,
    /** The warnings and errors of all processes. */
    logged,

    openWindow: async () => {
      const pageServices = createServices<Peer>();
      const page: Peer & PeerTransport = createPeer({
        services,
        sender: () => shown,
        transmit: createLink(() => toMain),
      });
      const toMain: Peer & PeerTransport = createPeer({
        services: pageServices,
        sender: () => toMain,
        transmit: createLink(() => page),
      });
      const shown = { page };
      pages.push(shown);

      const di = await startContainer(
        "window",
        userData,
        logged,
        [
          messagingFeatureForRenderer,
          fsWindowFeature,
          persistedStateForRendererFeature,
          ...features,
          ...windowFeatures,
        ],
        (window) => {
          substitute(window, windowShell.mainProcessInjectionToken, toMain as never);
          substitute(window, windowShell.pageServicesInjectionToken, pageServices);
        },
      );

      return {
        di,
        /** Ends the page as a crash does. */
        crash: () => {
          pages.splice(pages.indexOf(shown), 1);
          page.end();
          toMain.end();
        },
      };
    },

    settle,

    /** Closes main once all that the windows have sent is there. */
    close: async () => {
      await settle();
      await main.inject(closeApplicationInjectionToken)();
    },
  };
};
