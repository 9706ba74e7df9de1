import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useRegularRetry } from '@/components/hooks/useRegularRetry';
import { Footer } from '@/components/shell/Footer';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { PageLoading } from '@/components/ui/content/PageLoading';
import { PageNotice } from '@/components/ui/content/PageNotice';
import type { RouteParamList } from '@/navigation/routes';
import { LinkPage } from '@/screens/links/LinkPage';
import { AppInfoCards } from './AppInfoCards';
import { loadAppInfo } from './loadAppInfo';

const title = 'Application Info';

/** Shows an application's details, and the values of its storage that a link asks for. */
export function AppInfoModal() {
  const navigation = useNavigation();
  const { params: link } = useRoute<RouteProp<RouteParamList, 'AppInfoModal'>>();
  const { data, ...query } = useDebouncedQuery(JSON.stringify(link), () => loadAppInfo(link));
  useRegularRetry(data && 'error' in data && data.isLost ? query.refetchQuietly : undefined);

  if (!data) {
    return (
      <LinkPage title={title}>
        <PageLoading text="Loading application info..." />
      </LinkPage>
    );
  }
  if ('error' in data) {
    return (
      <LinkPage title={title}>
        <View style={styles.centred}>
          <PageNotice icon="alert-circle-outline" title="Failed to Load" text={data.error} />
          <GlassButton label="Retry" onPress={query.refetch} />
        </View>
      </LinkPage>
    );
  }
  const footer = (
    <Footer>
      <GlassButton fullWidth size="lg" label="Close" onPress={() => navigation.goBack()} />
    </Footer>
  );
  return (
    <LinkPage title={title} footer={footer}>
      <AppInfoCards link={link} info={data} />
    </LinkPage>
  );
}

const styles = StyleSheet.create({ centred: { alignItems: 'center' } });
