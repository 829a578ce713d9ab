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

/** An extension's kinds belong to its feature, which is named as it is. */
const getNameOfExtension = (kindId: string) => {
  const { scopeIds, kind } = parseScopedKindId(kindId);

  return scopeIds[0] ?? kind;
};

export const AbsentTabTitle = ({ kindId }: AbsentTabProps) => (
  <Div $flex={{ verticalAlign: "center", gap: "xs" }} $width={{ min: "zero" }} $faded>
    <ExtensionIcon $size="m" />
    <CutText text={getNameOfExtension(kindId)} />
  </Div>
);

export const AbsentTabContent = ({ kindId }: AbsentTabProps) => (
  <InfoPanel $color="textMuted">
    This tab belongs to the extension "{getNameOfExtension(kindId)}", which isn't running.
  </InfoPanel>
);
