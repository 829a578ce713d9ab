import { KubeEvent } from "#kube/kinds/event/event.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLink } from "#resources/details/page/values.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";

export const eventDetailsInjectable = getKindDetails(KubeEvent, {
  firstRows: [
    ["Message", ({ object }) => object.message],
    ["Reason", ({ object }) => object.reason],
    ["Type", ({ object }) => object.type],
    [
      "Involved Object",
      ({ object: { involvedObject }, ...tab }) => {
        const { apiVersion = "v1", kind = "", name, namespace } = involvedObject;

        return (
          <>
            {kind} {toLink(apiVersion, kind, name, tab, namespace)}
          </>
        );
      },
    ],
  ],
  rows: [
    ["Source", ({ object }) => object.getSource()],
    [
      "First Seen",
      ({ object }) =>
        object.firstTimestamp && (
          <>
            <ReactiveDuration timestamp={object.firstTimestamp} /> ago
          </>
        ),
    ],
    [
      "Last Seen",
      ({ object }) =>
        object.lastTimestamp && (
          <>
            <ReactiveDuration timestamp={object.lastTimestamp} /> ago
          </>
        ),
    ],
    ["Count", ({ object }) => object.count],
  ],
});
