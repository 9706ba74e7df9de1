import { Text } from 'react-native';

import { Quotation } from '@/components/ui/content/Quotation';
import { DetailCard, DetailRow } from '@/components/ui/rows/DetailRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { AppTitle } from '@/screens/links/AppTitle';
import type { AppInfoRouteParams } from '@/services/deeplink/types';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { getNetworkConfig } from '@/services/network/networks';
import type { ApplicationInfo, ApplicationState } from '@/services/network/node/applications';
import { monospace } from '@/theme/monospace';
import { useTheme } from '@/theme/useTheme';
import { stripUnsafeCharacters } from '@/utils/sanitizeText';
import type { AppInfo, Reading } from './loadAppInfo';

const SHOWN_ENTRIES = 10;

/** A text is in quotation marks, and shows the bytes that no letter stands for. */
const toJsonText = (value: string | bigint) =>
  typeof value === 'string' ? stripUnsafeCharacters(JSON.stringify(value)) : String(value);

export function AppInfoCards({ link, info }: { link: AppInfoRouteParams; info: AppInfo }) {
  const { queryParams: query } = link;
  const { creator, globalState } = info.application;
  return (
    <>
      <GlassCard>
        <AppTitle appId={link.appId} subtitle={getNetworkConfig(link.networkId).name} />
      </GlassCard>
      {creator && (
        <DetailCard capitals title="Creator">
          <DetailRow label="Address" variant="code" value={formatAddress(creator)} />
          <SelectableText>{creator}</SelectableText>
        </DetailCard>
      )}
      <Schemas {...info.application} />
      {info.box && <ValueCard isLong title="Box Value" name={query.box} reading={info.box} />}
      {info.global && (
        <ValueCard title="Global State Value" name={query.global} reading={info.global} />
      )}
      {info.local && (
        <ValueCard
          title="Local State Value"
          account={query.algorandaddress}
          name={query.local}
          reading={info.local}
        />
      )}
      {globalState.size > 0 && <GlobalState state={globalState} />}
    </>
  );
}

function Schemas({ globalStateSchema, localStateSchema }: ApplicationInfo) {
  if (!globalStateSchema && !localStateSchema) return null;
  const schemas = { 'Global State': globalStateSchema, 'Local State': localStateSchema };
  return (
    <DetailCard capitals title="State Schema">
      {Object.entries(schemas).map(
        ([label, schema]) =>
          schema && (
            <DetailRow
              key={label}
              label={label}
              value={`${schema.numUint} uint, ${schema.numByteSlice} bytes`}
            />
          ),
      )}
    </DetailCard>
  );
}

interface ValueCardProps {
  title: string;
  account?: string;
  name: string | undefined;
  reading: Reading;
  /** A box can contain whole paragraphs. */
  isLong?: boolean;
}

function ValueCard({ title, account, name = '', reading, isLong }: ValueCardProps) {
  const shown =
    reading.problem ??
    (isLong && typeof reading.value === 'string' ? (
      <Quotation selectable>{reading.value}</Quotation>
    ) : (
      <SelectableText>{toJsonText(reading.value)}</SelectableText>
    ));
  return (
    <DetailCard capitals title={title}>
      {account && <DetailRow label="Account:" variant="code" value={formatAddress(account)} />}
      <DetailRow label="Key:" variant="code" value={toJsonText(name)} numberOfLines={1} />
      <DetailRow label="Value:" value={shown} />
    </DetailCard>
  );
}

function GlobalState({ state }: { state: ApplicationState }) {
  const { colors, typography } = useTheme().theme;
  const hiddenCount = state.size - SHOWN_ENTRIES;
  return (
    <DetailCard capitals title="Global State">
      {[...state].slice(0, SHOWN_ENTRIES).map(([key, value]) => (
        <DetailRow
          key={key}
          label={toJsonText(key)}
          variant="code"
          value={toJsonText(value)}
          numberOfLines={1}
        />
      ))}
      {hiddenCount > 0 && (
        <Text style={[typography.bodySmall, { color: colors.textSecondary }]}>
          {`+${hiddenCount} more entries`}
        </Text>
      )}
    </DetailCard>
  );
}

function SelectableText({ children }: { children: string }) {
  const { colors, typography } = useTheme().theme;
  const style = { maxWidth: '100%', fontFamily: monospace, color: colors.text } as const;
  return (
    <Text selectable style={[typography.bodySmall, style]}>
      {children}
    </Text>
  );
}
