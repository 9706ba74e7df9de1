import type { ReactNode } from 'react';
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
import type { AppInfo } from './loadAppInfo';

const SHOWN_ENTRIES = 10;

const toJsonText = (value: string | bigint) =>
  typeof value === 'string' ? JSON.stringify(value) : String(value);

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
      {info.box !== undefined && (
        <ValueCard
          title="Box Value"
          name={query.box}
          value={<Quotation selectable>{String(info.box)}</Quotation>}
        />
      )}
      {info.global !== undefined && (
        <ValueCard
          title="Global State Value"
          name={query.global}
          value={<SelectableText>{toJsonText(info.global)}</SelectableText>}
        />
      )}
      {info.local !== undefined && (
        <ValueCard
          title="Local State Value"
          account={query.algorandaddress}
          name={query.local}
          value={<SelectableText>{toJsonText(info.local)}</SelectableText>}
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

function ValueCard(props: { title: string; account?: string; name?: string; value: ReactNode }) {
  const { title, account, name, value } = props;
  return (
    <DetailCard capitals title={title}>
      {account && <DetailRow label="Account:" variant="code" value={formatAddress(account)} />}
      <DetailRow label="Key:" variant="code" value={name} numberOfLines={1} />
      <DetailRow label="Value:" value={value} />
    </DetailCard>
  );
}

function GlobalState({ state }: { state: ApplicationState }) {
  const { colors, typography } = useTheme().theme;
  const hiddenCount = state.size - SHOWN_ENTRIES;
  return (
    <DetailCard capitals title="Global State">
      {[...state].slice(0, SHOWN_ENTRIES).map(([key, value]) => (
        <DetailRow key={key} label={key} variant="code" value={String(value)} numberOfLines={1} />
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
