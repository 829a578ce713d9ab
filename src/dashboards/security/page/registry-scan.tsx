/*
 * Offers a button that asks the registry of an image for its findings, as long as those at hand
 * are missing or uncertain. A click updates the image in the store and then looks at the same
 * image again: if it is still uncertain, the user is told that the registry does not scan, and if
 * the update fails, why.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showInfoNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { ScanSource } from "#dashboards/registries/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { Button } from "#ui/elements/elements.ts";
import type { OciImage } from "../oci-image.ts";
import { ociImageStoreInjectionToken } from "../stores.ts";
import { getHumanReadableErrorMessage } from "./scan-errors.tsx";

/**
 * Findings of the operator that match by tag alone are uncertain, since a tag can be moved to
 * another image. A match by tag from any other source is good enough.
 */
const isUnsure = (image: OciImage): boolean => {
  const { status, imageMatch, source } = image.vulnerabilities.get();

  return status === "unknown" || (imageMatch === "tag" && source === ScanSource.TrivyOperatorApi);
};

/** Asks the registry of an image that nobody has surely scanned in the cluster. Some scan by themselves. */
export const RegistryScan = observer(({ object: image, clusterId }: DetailsProps<OciImage>) => {
  const store = useInject(ociImageStoreInjectionToken, { clusterId });
  const openLinkInBrowser = useInject(openLinkInBrowserInjectionToken);
  const logError = useInject(logErrorInjectionToken);
  const showInfoNotification = useInject(showInfoNotificationInjectionToken);
  const showErrorNotification = useInject(showErrorNotificationInjectionToken);

  const scan = async () => {
    try {
      // Has to be awaited, as the check after it reads the state that the update leaves behind.
      await store.updateItem(image);

      if (isUnsure(image)) {
        showInfoNotification(`The registry of ${image.getName()} does not scan its images`);
      }
    } catch (error) {
      // An error without a known explanation gives undefined, and the general sentence takes its
      // place.
      showErrorNotification(
        getHumanReadableErrorMessage(error, { openLinkInBrowser, logError }) ??
          `The registry of ${image.getName()} could not be asked for what it knows`,
      );
    }
  };

  return (
    isUnsure(image) && (
      <Button $color="link" $font={{ underline: true }} $onClick={scan}>
        Ask registry for scan
      </Button>
    )
  );
});
