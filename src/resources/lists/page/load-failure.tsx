import { observer } from "mobx-react";
import { navigateToClusterSettingsInjectionToken } from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { subscriptionErrorsInjectionToken } from "#kube/stores/contracts.ts";
import { Button, Div, Span } from "#ui/elements/elements.ts";

/** Stands in the place of objects that could not be loaded, which is tried again all the time. */
export const LoadFailure = observer(({ clusterId }: { readonly clusterId: string }) => {
  const errors = useInject(subscriptionErrorsInjectionToken, clusterId).get();
  const navigateToClusterSettings = useInject(navigateToClusterSettingsInjectionToken);

  return (
    <>
      <Span $font={{ bold: true }}>
        The list could not be loaded. Ostrel tries again by itself.
      </Span>
      {errors.map((error) => (
        <Div key={error} $textSelectable $textAlign="center">
          {error}
        </Div>
      ))}
      <Button
        $color="link"
        $font={{ underline: true }}
        $onClick={() => navigateToClusterSettings({ clusterId, sectionId: "namespaces" })}
      >
        Choose the namespaces that you have access to
      </Button>
    </>
  );
});
