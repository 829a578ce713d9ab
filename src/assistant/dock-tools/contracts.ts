import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getMessageChannel, type MessageChannel } from "#core/messaging/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";

// What AI tools put in front of the user, in the dock of a cluster. Whatever is to happen then, he does.

type ContainerOfPod = {
  readonly podName: string;
  readonly namespace: string;
  readonly containerName: string;
};

type NoContainer = { readonly [Name in keyof ContainerOfPod]?: undefined };

type OfCluster = { readonly clusterId: string };

/** A shell in a container, or on this computer where none is named. */
export type OpenTerminalRequest = OfCluster & (ContainerOfPod | NoContainer);

type OpenLogsRequest = OfCluster & ContainerOfPod;

export type EditResourceRequest = OfCluster & {
  /** "pods" */
  readonly resourceType: string;
  readonly resourceName: string;
  readonly namespace?: string | undefined;
  /** What to change, as a part of the object. */
  readonly yaml?: string | undefined;
};

export type SendTerminalCommandRequest = OpenTerminalRequest & {
  /** One line. The user presses Enter. */
  readonly command: string;
};

type CreateResourceRequest = OfCluster & { readonly yaml: string };

type DockToolFailure = "unknown-cluster" | "no-application-window";

/** Resolves once the window has been told. What it then does is not reported. */
export type DockToolAction<Request> = (
  request: Request,
) => Promise<Result<undefined, DockToolFailure>>;

const getActionInjectionToken = <Request>(channel: MessageChannel<Request>) =>
  getServiceInjectionToken<DockToolAction<Request>>(`${channel.id}-action`);

export const openTerminalChannel = getMessageChannel<OpenTerminalRequest>("open-terminal");
export const openTerminalActionInjectionToken = getActionInjectionToken(openTerminalChannel);

export const openLogsChannel = getMessageChannel<OpenLogsRequest>("open-logs");
export const openLogsActionInjectionToken = getActionInjectionToken(openLogsChannel);

export const editResourceChannel = getMessageChannel<EditResourceRequest>("edit-resource");
export const editResourceActionInjectionToken = getActionInjectionToken(editResourceChannel);

export const sendTerminalCommandChannel =
  getMessageChannel<SendTerminalCommandRequest>("send-terminal-command");
export const sendTerminalCommandActionInjectionToken = getActionInjectionToken(
  sendTerminalCommandChannel,
);

export const createResourceChannel = getMessageChannel<CreateResourceRequest>("create-resource");
export const createResourceActionInjectionToken = getActionInjectionToken(createResourceChannel);

// In the views of a cluster

export const openResourceDetailsChannel = getMessageChannel<
  OfCluster & {
    readonly resourceType: string;
    readonly resourceName: string;
    readonly namespace?: string | undefined;
  }
>("open-resource-details");

export const showResourceTabChannel = getMessageChannel<
  OfCluster & { readonly resourceType: string; readonly namespace?: string | undefined }
>("show-resource-tab");

/**
 * Whether a text would do more in a terminal than stand there, as a line break is the Enter key, or would look like
 * another one to who presses Enter.
 */
export const hasInvisibleCharacter = (text: string): boolean =>
  /[\p{Cc}\p{Cf}\p{Zl}\p{Zp}]/u.test(text);
