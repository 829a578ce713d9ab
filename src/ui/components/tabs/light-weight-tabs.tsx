import { Badge } from "#ui/components/indicators/badge.tsx";
import { Tab, Tabs, type TabsProps } from "./tabs.tsx";

export type LightWeightTab = {
  readonly id: string;
  readonly label: string;
  readonly badge?: string | number;
  readonly disabled?: boolean;
  /** Tells why it is disabled. */
  readonly tooltip?: string;
};

type Props = Omit<TabsProps, "activeTabId" | "onChange" | "onSelect"> & {
  readonly tabs: readonly LightWeightTab[];
  readonly selected?: string | undefined;
  /** Called without an id when the selected tab is clicked again. */
  readonly onSelect: (id: string | undefined) => unknown;
};

/** A row of tabs that underlines the selected one. What they show is up to its owner. */
export const LightWeightTabs = ({ tabs, selected, onSelect, ...props }: Props) => (
  <Tabs
    activeTabId={selected}
    onChange={(id) => onSelect(id === selected ? undefined : id)}
    $border={{ bottom: { width: "xxs", color: "grey60" } }}
    {...props}
  >
    {tabs.map(({ id, label, badge, disabled = false, tooltip }) => (
      <Tab
        key={id}
        id={id}
        $height="3xl"
        $padding={{ horizontal: "s" }}
        $backgroundColor="transparent"
        $border={{
          bottom: { width: "xs", color: id === selected ? "primary" : "transparent" },
        }}
        $enabled={!disabled}
        $tooltip={tooltip}
      >
        {label}
        {badge !== undefined && <Badge small label={badge} />}
      </Tab>
    ))}
  </Tabs>
);
