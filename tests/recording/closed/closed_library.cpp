// Stands in for the closed libraries: writes how it was called into its answer.
#include <cstdio>
#include <cstdlib>
#include <cstring>

extern "C" int EnviarDeclaracaoEx(unsigned long window, char *file, int certificate, char *message, char *other)
{
    std::snprintf(message, 1024, "%s|%d|%s", file, certificate, window ? "janela" : "");
    if (std::getenv("TRAVEN_REMOVES"))
        std::remove(file);
    std::strcpy(file, "the library writes into its texts");
    std::strcpy(other, "here too");
    const char *answer = std::getenv("TRAVEN_ANSWER");
    return answer ? std::atoi(answer) : 0;
}

extern "C" int VA5(char *receipt, char *owner, char *control, int day, int month, int year, int hour, int minute,
                   int second)
{
    char text[200];
    std::snprintf(text, sizeof text, "%s %s %s %d/%d/%d %d:%d:%d", receipt, owner, control, day, month, year, hour,
                  minute, second);
    std::strcpy(receipt, "-");
    const char *genuine = std::getenv("VA5_GENUINE");
    return std::strcmp(text, genuine ? genuine : "1234567890 11222333000181 0000000042 5/3/2021 9:7:1") == 0;
}

extern "C" void ConverteLinhaReciboBin(char *text)
{
    for (; *text; ++text)
        --*text;
}
