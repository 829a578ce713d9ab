import { navigateToClusterSettingsInjectionToken } from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { Button, Div, Span } from "#ui/elements/elements.ts";

/** Who may not list the whole cluster may still have access to some of its namespaces. */
const aboutRights = /\bforbidden\b|\bno right\b/i;

/** Stands in the place of objects that could not be loaded, which is tried again all the time. */
export const LoadFailure = ({
  clusterId,
  errors,
}: {
  readonly clusterId: string;
  readonly errors: readonly string[];
}) => {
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
      {errors.some((error) => aboutRights.test(error)) && (
        <Button
          $color="link"
          $font={{ underline: true }}
          $onClick={() => navigateToClusterSettings({ clusterId, sectionId: "namespaces" })}
        >
          Choose the namespaces that you have access to
        </Button>
      )}
    </>
  );
};
