import { Pod } from "#kube/kinds/pod/pod.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { LocalRefLinkButton } from "#resources/details/page/links.tsx";
import { PodContainer } from "#resources/details/workloads/page/pod-container.tsx";
import { ConditionBadge } from "#ui/components/drawer/condition-badge.tsx";
import { Div } from "#ui/elements/elements.ts";

export const podDetailsInjectable = getKindDetails(Pod, {
  firstRows: [["Status", ({ object }) => object.getStatusMessage()]],
  rows: [
    [
      "Node",
      ({ object, ...tab }) => {
        const node = object.getNodeName();

        return node && <LocalRefLinkButton apiVersion="v1" kind="Node" name={node} {...tab} />;
      },
    ],
    ["Pod IPs", ({ object }) => object.getIPs()],
    [
      "Service Account",
      ({ object, ...tab }) => {
        const name = object.getServiceAccountName();

        return (
          name && (
            <LocalRefLinkButton
              apiVersion="v1"
              kind="ServiceAccount"
              name={name}
              namespace={object.getNs()}
              {...tab}
            />
          )
        );
      },
    ],
    ["Priority Class", ({ object }) => object.getPriorityClassName()],
    ["QoS Class", ({ object }) => object.getQosClass()],
    [
      "Conditions",
      ({ object }) => (
        <Div $flex={{ wrap: true, gap: "xs" }}>
          {object.getConditions().map((condition) => (
            <ConditionBadge key={condition.type} condition={condition} />
          ))}
        </Div>
      ),
    ],
    ["Node Selector", ({ object }) => object.getNodeSelectors()],
  ],
  sections: [
    {
      title: "Init Containers",
      orderNumber: 10,
      isVisible: (pod) => pod.getInitContainers().length > 0,
      Component: ({ object, ...tab }) =>
        object
          .getInitContainers()
          .map((container) => (
            <PodContainer key={container.name} pod={object} container={container} {...tab} />
          )),
    },
    {
      title: "Containers",
      orderNumber: 20,
      Component: ({ object, ...tab }) =>
        object
          .getContainers()
          .map((container) => (
            <PodContainer key={container.name} pod={object} container={container} {...tab} />
          )),
    },
  ],
});
