/** The contrast of two colours, each as its red, green and blue from 0 to 255. WCAG asks for 4.5 in texts. */
export const getContrast = (...colors: readonly [readonly number[], readonly number[]]): number => {
  const [darker = 0, lighter = 0] = colors.map(getLuminance).toSorted((one, other) => one - other);

  return (lighter + 0.05) / (darker + 0.05);
};

const getLuminance = (color: readonly number[]) => {
  const [red = 0, green = 0, blue = 0] = color.map((value) => {
    const share = value / 255;

    return share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4;
  });

  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
};
