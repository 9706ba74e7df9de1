import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

const emojiCategories = [
  {
    name: 'Smileys',
    emoji:
      '😀 😃 😄 😁 😅 😂 🤣 😊 😇 🙂 😉 😌 😍 🥰 😘 😋 😜 🤪 😎 🤩 🥳 😏 😒 🙄 😬 😮 😯 😲 😳 🥺 😢 😭 😤 😡 🤯 😱 🤗 🤔 🤫 🤭',
  },
  {
    name: 'Gestures',
    emoji: '👍 👎 👌 ✌️ 🤞 🤟 🤘 🤙 👈 👉 👆 👇 ☝️ 👋 🤚 🖐️ ✋ 🖖 👏 🙌 🤲 🤝 🙏 💪 🦾 🖕',
  },
  { name: 'Hearts', emoji: '❤️ 🧡 💛 💚 💙 💜 🖤 🤍 🤎 💔 ❣️ 💕 💞 💓 💗 💖 💘 💝 💟' },
  {
    name: 'Objects',
    emoji: '🎉 🎊 🎁 🎈 ✨ 🌟 ⭐ 💫 🔥 💯 💰 💎 🏆 🎯 🚀 💡 📱 💻 🎮 🎵 🎶 📸 🎬 📚 ✈️ 🌍',
  },
  {
    name: 'Food',
    emoji: '🍕 🍔 🍟 🌭 🍿 🧀 🥚 🍳 🥓 🥐 🍞 🥖 🥨 🥯 🥞 🧇 🧁 🍰 🎂 🍩 🍪 🍫 🍬 ☕ 🍺 🍷',
  },
  {
    name: 'Animals',
    emoji: '🐶 🐱 🐭 🐹 🐰 🦊 🐻 🐼 🐨 🐯 🦁 🐮 🐷 🐸 🐵 🐔 🐧 🐦 🐤 🦄 🐝 🦋 🐌 🐙 🦀 🐠',
  },
];

export function EmojiPicker({ onPick }: { onPick: (emoji: string) => void }) {
  const styles = useThemedStyles(createStyles);
  const [selected, setSelected] = useState(emojiCategories[0]!);
  return (
    <View>
      <ScrollView horizontal role="tablist" showsHorizontalScrollIndicator={false}>
        {emojiCategories.map((category) => (
          <Pressable
            key={category.name}
            role="tab"
            aria-selected={category === selected}
            style={[styles.tab, category === selected && styles.selectedTab]}
            onPress={() => setSelected(category)}
          >
            <Text style={[styles.name, category === selected && styles.selectedName]}>
              {category.name}
            </Text>
          </Pressable>
        ))}
      </ScrollView>
      <ScrollView key={selected.name} style={styles.window} contentContainerStyle={styles.grid}>
        {selected.emoji.split(' ').map((emoji) => (
          <Pressable key={emoji} role="button" style={styles.cell} onPress={() => onPick(emoji)}>
            <Text allowFontScaling={false} style={styles.emoji}>
              {emoji}
            </Text>
          </Pressable>
        ))}
      </ScrollView>
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    tab: { paddingHorizontal: 12, paddingVertical: spacing.sm, borderRadius: borderRadius.pill },
    selectedTab: { backgroundColor: colors.buttonBackground },
    name: { ...typography.bodySmall, fontWeight: '500', color: colors.textSecondary },
    selectedName: { color: colors.buttonText },
    // A fixed height, so that the chat above doesn't move when another category is selected
    window: { height: 198, marginTop: spacing.xs },
    grid: { flexDirection: 'row', flexWrap: 'wrap' },
    cell: { width: '12.5%', height: 44, alignItems: 'center', justifyContent: 'center' },
    emoji: { fontSize: 26, color: colors.text },
  });
