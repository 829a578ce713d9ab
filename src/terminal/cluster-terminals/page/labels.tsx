/*
 * Builds the sentence above a terminal that says what it is connected to. Each kind of tab
 * describes its target from its metadata, and getLabel adds the cluster's name at the end. The
 * finished components are registered under the kind of tab, so that whoever shows a terminal can
 * look up the fitting one.
 */
import { observer } from "mobx-react";
import type { ReactNode } from "react";
import { navigateToClusterSettingsInjectionToken } from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { Button, Div, Span } from "#ui/elements/elements.ts";
import { type TerminalLabelProps, terminalInfoLabelInjectionToken } from "../contracts.ts";

/** "Connected to container nginx of pod web in namespace shop of test" */
const getLabel = (describe: (metadata: Readonly<Record<string, string>>) => ReactNode) =>
  observer(({ clusterId, metadata }: TerminalLabelProps) => {
    // Read inside an observer, so the label follows when the cluster gets another name.
    const clusterName = useInject(clusterDisplayNameInjectionToken, clusterId).get();

    return (
      <>
        {describe(metadata as Readonly<Record<string, string>>)} <b>{clusterName}</b>
      </>
    );
  });

/**
 * The text stops at "reach" because the cluster's name completes it.
 */
const LocalLabel = getLabel(() => "Terminal on this computer. kubectl and helm reach");

/**
 * Wraps the sentence with a button that opens the terminal section of this cluster's settings. The
 * other kinds do without one.
 */
export const TerminalLabel = (props: TerminalLabelProps) => {
  const showSettings = useInject(navigateToClusterSettingsInjectionToken);
  const { clusterId } = props;

  return (
    <Div $flex={{ verticalAlign: "center", gap: "m" }}>
      <Span>
        <LocalLabel {...props} />
      </Span>
      <Button $color="link" $onClick={() => showSettings({ clusterId, sectionId: "terminal" })}>
        Terminal settings
      </Button>
    </Div>
  );
};

/**
 * With "Attached to" and the metadata name "web", container "nginx", namespace "shop", this gives
 * "Attached to container nginx of pod web in namespace shop of", left open for the cluster's name.
 */
const describePod = (
  kind: string,
  { name, container, namespace }: Readonly<Record<string, string>>,
) => (
  <>
    {kind} container <b>{container}</b> of pod <b>{name}</b> in namespace <b>{namespace}</b> of
  </>
);

/**
 * The keys are the kinds of tabs, and getLabelInjectable accepts no others, so a new kind starts
 * with an entry here.
 */
const labels = {
  terminal: TerminalLabel,
  node: getLabel(({ node }) => (
    <>
      Shell on node <b>{node}</b> of
    </>
  )),
  "shell-to-pod": getLabel((metadata) => describePod("Shell in", metadata)),
  "attach-to-pod": getLabel((metadata) => describePod("Attached to", metadata)),
};

const getLabelInjectable = (labelledAs: keyof typeof labels, id: string) =>
  getInjectable({
    id,
    injectionToken: terminalInfoLabelInjectionToken.for(labelledAs),
    // Returns the component itself and not an element, so whoever injects it renders it with its
    // own props.
    instantiate: () => labels[labelledAs],
  });

/**
 * Each is exported by name because the feature registers what this module exports.
 */
export const terminalInfoLabelInjectable = getLabelInjectable("terminal", "terminal-info-label");
export const nodeInfoLabelInjectable = getLabelInjectable("node", "node-info-label");
export const podShellInfoLabelInjectable = getLabelInjectable(
  "shell-to-pod",
  "pod-shell-info-label",
);
export const podAttachmentInfoLabelInjectable = getLabelInjectable(
  "attach-to-pod",
  "pod-attachment-info-label",
);
