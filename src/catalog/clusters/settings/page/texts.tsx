/*
 * Builds four settings blocks of a cluster, each a single text box bound to one preference.
 * getTextBlock splits its arguments: id, parentId and orderNumber place the block, token selects
 * the preference, and whatever remains goes unchanged to TextBoxSetting. The exported blocks
 * differ only in these arguments, so a further text setting needs just another call.
 */
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import {
  clusterDefaultNamespacePreferenceInjectionToken,
  clusterHttpsProxyPreferenceInjectionToken,
  clusterImagePullSecretPreferenceInjectionToken,
  clusterNodeShellImagePreferenceInjectionToken,
  defaultNodeShellImage,
} from "#kube/clusters/preferences/contracts.ts";
import { describeProblemOfProxy } from "#settings/proxies/contracts.ts";
import { isSystemName } from "#ui/components/inputs/validators.ts";
import { TextBoxSetting } from "#ui/components/layout/setting.tsx";
import { Div } from "#ui/elements/elements.ts";
import { getSettingsBlockInjectable } from "./sections.ts";

// Settings that are just a text: images that are run, and what commands and requests go by

const getTextBlock = ({
  id,
  parentId,
  orderNumber,
  token,
  ...props
}: {
  readonly id: string;
  readonly parentId: string;
  readonly orderNumber: number;
  /**
   * The type of one token stands for all four, so a preference passed here must be typed like the
   * HTTPS proxy's.
   */
  readonly token: typeof clusterHttpsProxyPreferenceInjectionToken;
  readonly title: string;
  readonly placeholder?: string;
  readonly hint?: string;
  /**
   * Returns the text that tells what is wrong, or undefined if the text is fine.
   */
  readonly getProblem?: (text: string) => string | undefined;
}) =>
  getSettingsBlockInjectable({
    id,
    parentId,
    orderNumber,
    // The preference is injected with the cluster's id while rendering, so one block serves
    // whichever cluster the page is about.
    Component: ({ clusterId }) => (
      <Div {...forUserAlone}>
        <TextBoxSetting {...props} box={useInject(token, clusterId)} />
      </Div>
    ),
  });

const describeProblemOfName = (name: string) =>
  isSystemName(name) ? undefined : "Nothing in a cluster can have this name.";

export const httpsProxyBlockInjectable = getTextBlock({
  id: "https-proxy",
  parentId: "proxy",
  orderNumber: 10,
  token: clusterHttpsProxyPreferenceInjectionToken,
  title: "HTTPS Proxy",
  placeholder: "http://proxy.example.com:8080",
  hint: "All requests to the cluster go through it, from the next connection on.",
  getProblem: describeProblemOfProxy,
});

/**
 * Shares the parent "terminal" with the starting working directory, which has the order number 10.
 */
export const defaultNamespaceBlockInjectable = getTextBlock({
  id: "default-namespace",
  parentId: "terminal",
  orderNumber: 20,
  token: clusterDefaultNamespacePreferenceInjectionToken,
  title: "Default Namespace",
  placeholder: "As the kubeconfig says",
  hint: "kubectl and helm use it in terminals unless they are told another one.",
  getProblem: describeProblemOfName,
});

/**
 * Has no getProblem, so unlike the other three it brings no check of its own for the typed text.
 */
export const nodeShellImageBlockInjectable = getTextBlock({
  id: "node-shell-image",
  parentId: "node-shell",
  orderNumber: 10,
  token: clusterNodeShellImagePreferenceInjectionToken,
  title: "Image",
  placeholder: defaultNodeShellImage,
  hint: "Shells on nodes run in a pod with this image.",
});

export const imagePullSecretBlockInjectable = getTextBlock({
  id: "image-pull-secret",
  parentId: "node-shell",
  orderNumber: 20,
  token: clusterImagePullSecretPreferenceInjectionToken,
  title: "Image Pull Secret",
  placeholder: "None",
  hint: "The name of a secret in the namespace kube-system, for an image that needs one.",
  getProblem: describeProblemOfName,
});
