#include "engine/core/FormatCulture.h"

#include <gtest/gtest.h>

using namespace engine;

#define SPACE "\u00a0"

TEST(FormatCultureTest, WritesNumbersAndMoneyAsReadersExpect) {
    const struct {
        const char *culture, *number, *money, *loss;
    } cases[] = {
        {"en-US", "1,234,567.5", "$1,234,567.50", "-$0.50"},
        {"fr", "1" SPACE "234" SPACE "567,5", "1" SPACE "234" SPACE "567,50" SPACE "€", "-0,50" SPACE "€"},
        {"PT-br", "1.234.567,5", "R$" SPACE "1.234.567,50", "-R$" SPACE "0,50"},
        {"en-IN", "12,34,567.5", "₹12,34,567.50", "-₹0.50"},
        {"ja-JP", "1,234,567.5", "￥1,234,568", "-￥1"},
        {"zh-TW", "1,234,567.5", "$1,234,567.50", "-$0.50"},
    };
    for (const auto& one : cases) {
        const Culture* const culture = Culture::Find(one.culture);
        ASSERT_TRUE(culture) << one.culture;
        EXPECT_EQ(culture->Number(1234567.5, "N1"), one.number);
        EXPECT_EQ(culture->Money(1234567.5), one.money);
        EXPECT_EQ(culture->Money(-0.5), one.loss);
        EXPECT_EQ(culture->ReadNumber(one.number), 1234567.5);
    }
    const Culture& german = *Culture::Find("de");
    EXPECT_EQ(FormatFor(german, "{0}: {1:0.0} km. {2}", "1.5", 2.25f, true), "1.5: 2,3 km. True");
    EXPECT_FALSE(german.ReadNumber("12a") || german.ReadNumber(""));
    EXPECT_EQ(Culture::Find("xx-YY"), nullptr);
    EXPECT_EQ(Culture::Find("ar-EG")->Number(12, "N0"), "12");
    EXPECT_EQ(Culture::FirstWithCurrency("BRL")->Money(2).substr(0, 2), "R$");
}

TEST(FormatCultureTest, KnowsMonthsAndCapitals) {
    EXPECT_EQ(Culture::Find("en")->MonthName(11), "November");
    EXPECT_EQ(Culture::Find("fr")->ToUpper(Culture::Find("fr")->MonthName(2)), "FÉVRIER");
    EXPECT_EQ(Culture::Find("ru")->MonthName(1), "январь") << "as it stands alone";
    EXPECT_EQ(Culture::Find("ar-SA")->MonthName(1), "يناير") << "of our calendar";
    EXPECT_EQ(Culture::Find("tr")->ToUpper("istanbul"), "İSTANBUL");
    EXPECT_EQ(ToUpper("straße і 日本 ı\xff"), "STRAßE І 日本 I\xff") << "broken text stays as it is";
    EXPECT_EQ(ToLower("ÀÉ Москва"), "àé москва");
}
