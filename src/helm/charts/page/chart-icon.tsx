import { useState } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { Icon } from "#ui/components/icons/icon.tsx";
import { Div } from "#ui/elements/elements.ts";

/** An image that its author draws by a script, or that lies on this computer, is never loaded. */
const isShown = (address: string) => /^https?:\/\//.test(address) && !address.endsWith(".svg");

/** The picture of a chart, and a general one until that is there. */
export const HelmChartIcon = ({
  imageUrl,
  className,
}: {
  readonly imageUrl: string;
  readonly className?: string;
}) => {
  const [loaded, setLoaded] = useState<string>();

  return (
    <Div $className={["HelmChartIcon", className]}>
      {loaded === imageUrl && loaded ? (
        <Div
          $size="full"
          // As a text of JSON, the address can't end that of the style.
          $style={{ backgroundImage: `url(${JSON.stringify(imageUrl)})` }}
        />
      ) : (
        <Icon svg="helm" small />
      )}
      {isShown(imageUrl) && loaded !== imageUrl && (
        <img src={imageUrl} alt="" hidden onLoad={() => setLoaded(imageUrl)} />
      )}
    </Div>
  );
};

export const chartIconStylesheet = asStylesheet({
  id: "helm/charts/chart-icon",
  css: `
.HelmChartIcon {
  display: grid;
  place-items: center;
  width: 18px;
  height: 18px;

  > div { width: 100%; height: 100%; background: center / contain no-repeat; }
}
`,
});
