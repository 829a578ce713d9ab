/*
 * Draws the device requests of claims and templates, and the driver configurations of device
 * classes. A request is either exact or a list of alternatives in order of preference; both go
 * through one loop, where the first is headed "Device Class" and later ones "Otherwise". A count
 * that is not given shows as 1, the default of Kubernetes, unless the request takes all devices.
 */
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { markRoundedNumbers } from "#core/utilities/values/whole-numbers.ts";
import {
  DeviceClass,
  type DeviceConfiguration,
} from "#kube/kinds/dynamic-resources/device-class.ts";
import type { DeviceRequest } from "#kube/kinds/dynamic-resources/resource-claim.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { CelExpression } from "#resources/details/page/cel-expression.tsx";
import { toLink } from "#resources/details/page/values.tsx";
import { DrawerItem, DrawerSubTitle } from "#ui/components/drawer/rows.tsx";
import { Pre } from "#ui/elements/elements.ts";

/** The devices that a claim asks for. Of several that would do, it gets the first. */
export const DeviceRequests = ({
  requests,
  ...tab
}: ClusterTab & { readonly requests: readonly DeviceRequest[] }) =>
  requests.map(({ name, exactly, firstAvailable = [] }) => (
    <div key={name}>
      <DrawerSubTitle>{name}</DrawerSubTitle>
      {(exactly ? [exactly] : firstAvailable).map((wanted, index) => (
        <div key={String(index)}>
          <DrawerItem name={index === 0 ? "Device Class" : "Otherwise"}>
            {toLink("resource.k8s.io/v1", DeviceClass.kind, wanted.deviceClassName, tab)}
          </DrawerItem>
          <DrawerItem name="Count">
            {wanted.allocationMode === "All" ? "All" : (wanted.count ?? 1)}
          </DrawerItem>
          {wanted.selectors && (
            <DrawerItem name="Selectors">
              {wanted.selectors.map(({ cel }) => (
                <CelExpression key={cel?.expression} source={cel?.expression ?? ""} />
              ))}
            </DrawerItem>
          )}
        </div>
      ))}
    </div>
  ));

/** The configurations that drivers are told, in their own words. */
export const DeviceConfigurations = ({
  configurations,
}: {
  readonly configurations: readonly DeviceConfiguration[];
}) =>
  configurations.map(({ opaque }, index) => {
    // Stringifying gives a result that may have failed, so its value is read only when isOk.
    // Missing parameters count as an empty object.
    const text = yaml.stringify(markRoundedNumbers(opaque?.parameters ?? {}));

    // Several configurations may name the same driver, so the index serves as key. On failure the
    // block stays empty, as React draws nothing for false.
    return (
      <DrawerItem key={String(index)} name={opaque?.driver}>
        <Pre $font={{ size: "xs", lineHeight: "normal" }}>{text.isOk && text.value}</Pre>
      </DrawerItem>
    );
  });
