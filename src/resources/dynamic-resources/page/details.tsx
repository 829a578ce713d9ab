/*
 * Declares the details of device classes, resource claims, claim templates and resource slices,
 * each as rows and sections bound to its kind. Claims and templates share the view of device
 * requests. A slice lists its devices and looks up the claim of each in the index of allocated
 * devices, using the same key function that built the index. Rows get the object along with the
 * cluster and tab, which links need.
 */
import { observer } from "mobx-react";
import { useMemo } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { deviceClassesKindBunch } from "#kube/kinds/dynamic-resources/device-class.ts";
import { resourceClaimsKindBunch } from "#kube/kinds/dynamic-resources/resource-claim.ts";
import { resourceClaimTemplatesKindBunch } from "#kube/kinds/dynamic-resources/resource-claim-template.ts";
import {
  type Device,
  type ResourceSlice,
  resourceSlicesKindBunch,
} from "#kube/kinds/dynamic-resources/resource-slice.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { CelExpression } from "#resources/details/page/cel-expression.tsx";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { KubeObjectDetailsLink } from "#resources/details/page/links.tsx";
import { toLines, toLink } from "#resources/details/page/values.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { allocatedDevices, deviceKey } from "./allocated-devices.ts";
import { DeviceConfigurations, DeviceRequests } from "./requests.tsx";

export const deviceClassDetailsInjectable = getKindDetails(deviceClassesKindBunch, {
  firstRows: [
    [
      "Selectors",
      ({ object }) =>
        toLines(
          object.getSelectors().map(({ cel }) => <CelExpression source={cel?.expression ?? ""} />),
        ),
    ],
    ["Extended Resource", ({ object }) => object.getExtendedResourceName()],
  ],
  sections: [
    {
      title: "Configuration",
      orderNumber: 10,
      // Without configurations the section is left out, rather than shown with an empty body.
      isVisible: (deviceClass) => deviceClass.getConfig().length > 0,
      Component: ({ object }) => <DeviceConfigurations configurations={object.getConfig()} />,
    },
  ],
});

/**
 * Only pods among the consumers become links, looked up in the namespace of the claim, since a
 * claim serves pods of its own namespace. Other consumers show as plain "resource/name". Each
 * allocated device shows the name of the request it answers before its key, such as "gpu:
 * driver/pool/gpu-0".
 */
export const resourceClaimDetailsInjectable = getKindDetails(resourceClaimsKindBunch, {
  firstRows: [
    ["State", ({ object }) => <StatusText status={object.getState()} />],
    [
      "Reserved For",
      ({ object, ...tab }) =>
        toLines(
          object
            .getReservedFor()
            .map(({ resource, name }) =>
              resource === "pods"
                ? toLink("v1", "Pod", name, tab, object.getNs())
                : `${resource}/${name}`,
            ),
        ),
    ],
    [
      "Devices",
      ({ object }) =>
        toLines(
          object
            .getAllocatedDeviceResults()
            .map((allocated) => `${allocated.request}: ${deviceKey(allocated)}`),
        ),
    ],
  ],
  sections: [
    {
      title: "Requests",
      orderNumber: 10,
      Component: ({ object, ...tab }) => (
        <DeviceRequests requests={object.getDeviceRequests()} {...tab} />
      ),
    },
  ],
});

/**
 * A template has no state, reservations or devices of its own, so it shows just the requests that
 * claims made from it will carry.
 */
export const resourceClaimTemplateDetailsInjectable = getKindDetails(
  resourceClaimTemplatesKindBunch,
  {
    sections: [
      {
        title: "Requests",
        orderNumber: 10,
        Component: ({ object, ...tab }) => (
          <DeviceRequests requests={object.getDeviceRequests()} {...tab} />
        ),
      },
    ],
  },
);

/**
 * An attribute wraps its value in an object keyed by the value's type, hence the first of
 * Object.values: { model: { string: "x1" } } gives "model=x1". Capacity has a fixed field instead:
 * { memory: { value: "40Gi" } } gives "memory=40Gi". Either may be absent and then adds nothing.
 */
const getFeatures = ({ attributes = {}, capacity = {} }: Device) => [
  ...Object.entries(attributes).map(([name, value]) => `${name}=${Object.values(value)[0]}`),
  ...Object.entries(capacity).map(([name, { value }]) => `${name}=${value}`),
];

/** What the driver offers, and which claims have it. */
const Devices = observer(({ object, ...tab }: DetailsProps<ResourceSlice>) => {
  // The rest object is new on every render, so the memo below depends on these two strings instead
  // of on tab.
  const { clusterId, tabId } = tab;
  // The index takes no names, hence the empty argument. Reading it with get() inside the observer
  // redraws the claims when allocations change.
  const claims = useInject(allocatedDevices.forInjectionToken, tab)({}).get();
  const columns = useMemo(
    () => [
      { id: "name", header: "Name", size: 140, renderValue: ({ name }: Device) => name },
      {
        id: "features",
        header: "Features",
        renderValue: (device: Device) => getFeatures(device).join(", "),
      },
      {
        id: "claim",
        header: "Claim",
        size: 160,
        renderValue: ({ name: device }: Device) => {
          // The parts must equal those of an allocation result for the claim to be found. Driver
          // and pool belong to the slice, and only the device name comes from the row.
          const claim = claims.get(
            deviceKey({
              driver: object.getDriver() ?? "",
              pool: object.getPool()?.name ?? "",
              device,
            }),
          );

          return claim ? (
            <KubeObjectDetailsLink object={claim} clusterId={clusterId} tabId={tabId} />
          ) : (
            "-"
          );
        },
      },
    ],
    [object, claims, clusterId, tabId],
  );

  return (
    <DetailItemTable
      items={object.getDevices()}
      columns={columns}
      getRowId={({ name }) => name}
      primaryColumnId="features"
    />
  );
});

/**
 * A slice that applies to all nodes has no single node to link to, so that case is checked first.
 */
export const resourceSliceDetailsInjectable = getKindDetails(resourceSlicesKindBunch, {
  firstRows: [
    ["Driver", ({ object }) => object.getDriver()],
    ["Pool", ({ object }) => object.getPool()?.name],
    [
      "Node",
      ({ object, ...tab }) =>
        object.appliesToAllNodes() ? "All nodes" : toLink("v1", "Node", object.getNodeName(), tab),
    ],
  ],
  sections: [{ title: "Devices", orderNumber: 10, Component: Devices }],
});
