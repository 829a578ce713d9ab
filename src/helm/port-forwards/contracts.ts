import type { IObservableArray } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getMessageChannel } from "#core/messaging/contracts.ts";
import type { Persisted } from "#storage/persisted-state/contracts.ts";

// Ports of pods and services that answer on this computer

export type PortForwardTarget = {
  /** "pod" or "service" */
  readonly kind: string;
  readonly namespace: string;
  readonly name: string;
  readonly port: number;
};

/** A forward as it is saved. There is one for each target. */
export type PortForwardRecord = PortForwardTarget & {
  /** The port on this computer. 0 asks for any free one. */
  readonly forwardPort: number;
  /** "http" unless given. For the browser. */
  readonly protocol?: string | undefined;
  /** "Active" unless given. */
  readonly status?: "Active" | "Disabled" | undefined;
  /** The name of the deployment that puts another pod in the place of this one, once that is known. */
  readonly deployment?: string | undefined;
};

/** The answer of main about a forward that it has started. */
export type StartedPortForward = {
  /** The port on this computer. */
  readonly port: number;
  readonly deployment?: string | undefined;
};

export const isSameTarget = (one: PortForwardTarget, other: PortForwardTarget): boolean =>
  one.kind === other.kind &&
  one.namespace === other.namespace &&
  one.name === other.name &&
  one.port === other.port;

/** "http://localhost:8080" */
export const portForwardAddress = ({ protocol = "http", forwardPort }: PortForwardRecord): string =>
  `${protocol}://localhost:${forwardPort}`;

/** Where windows ask main for a forward of a cluster. */
export const portForwardPath = "/pods/port-forward";

export const persistedStateForPortForwardsInjectionToken = getInjectionToken2<
  (clusterId: string) => Persisted<IObservableArray<PortForwardRecord>>
>({ id: "persisted-state-for-port-forwards", cardinality: "one" })();

/** Tells all windows of a forward that has ended by itself: what it led to is gone for good. */
export const portForwardEndedChannel = getMessageChannel<
  PortForwardTarget & { readonly clusterId: string; readonly reason: string }
>("port-forward-ended");

/** Opens the address of a forward in the system's browser. */
export const openPortForwardInjectionToken =
  getServiceInjectionToken<(portForward: PortForwardRecord) => Promise<void>>("open-port-forward");

/** A saved forward as lists show it. */
export type PortForwardItem = PortForwardRecord & {
  readonly getId: () => string;
  readonly getName: () => string;
};

/** The saved forwards of a cluster. Those that were active start with it. */
export type PortForwards = {
  readonly isLoaded: boolean;
  readonly items: readonly PortForwardItem[];
  /** Each of these gives the forward as it is saved afterwards. */
  readonly add: (portForward: PortForwardRecord) => Promise<PortForwardRecord>;
  readonly modify: (
    portForward: PortForwardRecord,
    localPort: number,
  ) => Promise<PortForwardRecord>;
  readonly start: (portForward: PortForwardTarget) => Promise<PortForwardRecord>;
  readonly stop: (portForward: PortForwardRecord) => Promise<void>;
  readonly remove: (portForward: PortForwardRecord) => Promise<void>;
  readonly removeItems: (portForwards: readonly PortForwardRecord[]) => Promise<void>;
  readonly findPortForward: (
    portForward: PortForwardTarget,
  ) => Promise<PortForwardRecord | undefined>;
  readonly getPortForwards: () => Promise<readonly PortForwardRecord[]>;
  /** Main runs it no longer. */
  readonly markAsEnded: (portForward: PortForwardTarget, reason: string) => Promise<void>;
  /** Why a forward did not start the last time, or has ended. */
  readonly getFailure: (portForward: PortForwardTarget) => string | undefined;
};

export const portForwardStoreInjectionToken = getInjectionToken2<
  (clusterId: string) => PortForwards
>({ id: "port-forward-store", cardinality: "one" })();

/** Tells the user where his forwards are listed. */
export const showAboutPortForwardingNotificationInjectionToken = getInjectionToken2<
  (clusterId: string) => () => void
>({ id: "show-about-port-forwarding-notification", cardinality: "one" })();

export const showErrorPortForwardingNotificationInjectionToken = getInjectionToken2<
  (clusterId: string) => (message: string) => void
>({ id: "show-notify-error-port-forwarding-notification", cardinality: "one" })();

export type PortForwardRequest = {
  readonly clusterId: string;
  readonly portForward: PortForwardRecord;
  /** Whether the box for that is ticked at first. */
  readonly openInBrowser?: boolean | undefined;
  readonly onSubmit: (answer: {
    /** Not a number where the user leaves it open. */
    readonly desiredPort: number;
    readonly openInBrowser: boolean;
    readonly portForward: PortForwardRecord;
  }) => unknown;
};

/** Asks the user for the port on this computer. */
export const openPortForwardDialogInjectionToken = getServiceInjectionToken<
  (request: PortForwardRequest) => void
>("open-port-forward-dialog");
