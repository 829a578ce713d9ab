/*
 * Declares the details of a network policy and puts its rules into words. Ingress and egress rules
 * name their peers differently, so both are first brought to one shape, which a single component
 * then renders for either direction.
 */
import type {
  NetworkPolicyEgressRule,
  NetworkPolicyIngressRule,
  NetworkPolicyPeer,
  NetworkPolicyPort,
} from "kubernetes-types/networking/v1.d.ts";
import { networkPolicyKindBunch } from "#kube/kinds/network-policy/network-policy.ts";
import { formatSelector } from "#resources/details/page/format-selector.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLines } from "#resources/details/page/values.tsx";
import { DrawerItem } from "#ui/components/drawer/rows.tsx";
import { InParts } from "#ui/components/layout/in-parts.tsx";

/**
 * Ports 8000 to 8080 read "8000–8080/TCP", and an entry without a port reads "any port/TCP". TCP
 * is the protocol Kubernetes assumes when none is given.
 */
const formatPort = ({ port, endPort, protocol = "TCP" }: NetworkPolicyPort) =>
  `${port ?? "any port"}${endPort ? `–${endPort}` : ""}/${protocol}`;

const formatPeer = ({ ipBlock, namespaceSelector, podSelector }: NetworkPolicyPeer) => {
  // An IP block can't be combined with selectors in one peer, so it is described alone.
  if (ipBlock) {
    const exceptions = ipBlock.except?.length ? ` except ${ipBlock.except.join(", ")}` : "";

    return `${ipBlock.cidr}${exceptions}`;
  }

  // With both selectors a peer has to match both, so they join into one phrase.
  return [
    podSelector && `pods with ${formatSelector(podSelector)}`,
    namespaceSelector && `in namespaces with ${formatSelector(namespaceSelector)}`,
  ]
    .filter(Boolean)
    .join(" ");
};

type Rule = {
  readonly peers: readonly NetworkPolicyPeer[];
  readonly ports: readonly NetworkPolicyPort[];
};

/**
 * No rules at all means that nothing is allowed, while a rule with no peers or ports allows any of
 * them. Hence "Nobody" for the one and "Anybody" or "All" for the other.
 */
const Rules = ({
  rules,
  peersName,
}: {
  readonly rules: readonly Rule[];
  readonly peersName: string;
}) =>
  rules.length === 0 ? (
    <DrawerItem name={peersName}>Nobody</DrawerItem>
  ) : (
    <InParts items={rules}>
      {({ peers, ports }, index) => (
        <div key={String(index)}>
          <DrawerItem name={peersName}>
            {peers.length > 0 ? toLines(peers.map(formatPeer)) : "Anybody"}
          </DrawerItem>
          <DrawerItem name="Ports">
            {ports.length > 0 ? ports.map(formatPort).join(", ") : "All"}
          </DrawerItem>
        </div>
      )}
    </InParts>
  );

const fromIngress = ({ from = [], ports = [] }: NetworkPolicyIngressRule): Rule => ({
  peers: from,
  ports,
});

const fromEgress = ({ to = [], ports = [] }: NetworkPolicyEgressRule): Rule => ({
  peers: to,
  ports,
});

export const networkPolicyDetailsInjectable = getKindDetails(networkPolicyKindBunch, {
  firstRows: [["Pod Selector", ({ object }) => formatSelector(object.spec.podSelector)]],
  rows: [["Policy Types", ({ object }) => object.getTypes()]],
  sections: [
    {
      title: "Ingress",
      orderNumber: 10,
      // Shown by policy type and not by rules, since a policy of this type without rules blocks
      // all such traffic, which "Nobody" tells.
      isVisible: (policy) => policy.getTypes().includes("Ingress"),
      Component: ({ object }) => (
        <Rules rules={(object.spec.ingress ?? []).map(fromIngress)} peersName="From" />
      ),
    },
    {
      title: "Egress",
      orderNumber: 20,
      isVisible: (policy) => policy.getTypes().includes("Egress"),
      Component: ({ object }) => (
        <Rules rules={(object.spec.egress ?? []).map(fromEgress)} peersName="To" />
      ),
    },
  ],
});
