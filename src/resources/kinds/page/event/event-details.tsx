import { KubeEvent } from "#kube/kinds/event/event.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLink } from "#resources/details/page/values.tsx";
import { ReactiveDuration } from "#ui/components/texts/dates.tsx";

const toAge = (timestamp: string | undefined) =>
  timestamp && (
    <>
      <ReactiveDuration timestamp={timestamp} /> ago
    </>
  );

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
      ({ object: { firstTimestamp, eventTime } }) => toAge(firstTimestamp ?? eventTime),
    ],
    ["Last Seen", ({ object }) => toAge(object.getLastTimestamp())],
    ["Count", ({ object: { series, count } }) => series?.count ?? count],
  ],
});
