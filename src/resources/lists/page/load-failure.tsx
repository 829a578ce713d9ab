import { navigateToClusterSettingsInjectionToken } from "#catalog/clusters/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { Button, Div, Span } from "#ui/elements/elements.ts";

/** Whether something is missing since the user has no right to see it. */
export const areAboutRights = (errors: readonly string[]): boolean =>
  errors.some((error) => /\bforbidden\b|\bno right\b/i.test(error));

/** Stands in the place of rows where none were found, and not everything could be looked at. */
export const NothingFoundSoFar = ({
  found = "Nothing was found",
  errors,
}: {
  readonly found?: string;
  readonly errors: readonly string[];
}) => (
  <>
    <Span $font={{ bold: true }}>{found}, but not everything could be read.</Span>
    {errors.map((error) => (
      <Div key={error} $textSelectable $textAlign="center">
        {error}
      </Div>
    ))}
  </>
);

/** It would be too large again. */
const aboutSize = /The answer is larger than/;

/** Stands in the place of objects that could not be loaded. */
export const LoadFailure = ({
  clusterId,
  errors,
  tryAgain,
}: {
  readonly clusterId: string;
  readonly errors: readonly string[];
  /** Left out where that is done all the time. */
  readonly tryAgain?: () => void;
}) => {
  const navigateToClusterSettings = useInject(navigateToClusterSettingsInjectionToken);
  const isTriedAgain = !tryAgain && !errors.every((error) => aboutSize.test(error));

  return (
    <>
      <Span $font={{ bold: true }}>
        The list could not be loaded.{isTriedAgain && " Ostrel tries again by itself."}
      </Span>
      {errors.map((error) => (
        <Div key={error} $textSelectable $textAlign="center">
          {error}
        </Div>
      ))}
      {tryAgain && <PlainButton $onClick={tryAgain}>Try again</PlainButton>}
      {/* Who may not list the whole cluster may still have access to some of its namespaces. */}
      {areAboutRights(errors) && (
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
