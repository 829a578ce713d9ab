import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { parseScopedKindId } from "#core/container/scoped-kinds.ts";
import { ExtensionIcon } from "#ui/components/icons/named-icons.tsx";
import { InfoPanel } from "#ui/components/indicators/notice.tsx";
import { CutText } from "#ui/components/texts/cut-text.tsx";
import { Div } from "#ui/elements/elements.ts";

// A tab outlives the extension that shows it. It is there again as soon as that runs.

type AbsentTabProps = {
  /** The kind of the tab, which nobody here shows. */
  readonly kindId: string;
};

/** What users call the extension whose feature this is, as far as anybody remembers it. Read reactively. */
export const nameOfAbsentOwnerInjectionToken = getInjectionToken2<
  () => (featureId: string) => string | undefined
>({ id: "name-of-absent-owner", cardinality: "zero-or-many" })();

/** An extension's kinds belong to its feature. */
const useNameOfExtension = (kindId: string): string => {
  const { scopeIds, kind } = parseScopedKindId(kindId);
  const [featureId = kind] = scopeIds;
  const [getName] = useInject(computedInjectManyInjectionToken)(
    nameOfAbsentOwnerInjectionToken,
  ).get();

  return getName?.(featureId) ?? featureId;
};

export const AbsentTabTitle = observer(({ kindId }: AbsentTabProps) => (
  <Div $flex={{ verticalAlign: "center", gap: "xs" }} $width={{ min: "zero" }} $faded>
    <ExtensionIcon $size="m" />
    <CutText text={useNameOfExtension(kindId)} />
  </Div>
));

export const AbsentTabContent = observer(({ kindId }: AbsentTabProps) => (
  <InfoPanel $color="textMuted">
    This tab belongs to the extension "{useNameOfExtension(kindId)}", which isn't running.
  </InfoPanel>
));
